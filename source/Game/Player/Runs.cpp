#include "Game/Player/Runs.h"

#include "GameServices/data/Lenient.h"

namespace Tarrowby {

static constexpr std::string_view key = "run";

void BeginRun(IHasStateData &event, int32_t step) {
    event.SetStateData(key, event.GetStateData<int32_t>(key, 0) + step);
}
int32_t RunIn(const Dictionary &data) { return gs::data::Lenient<int32_t>(data, key).value_or(0); }

}
