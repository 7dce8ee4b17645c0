/*
 * Reads the settings of the reminder and turns the configured order of ids into the numbers that
 * GetPriority looks up.
 */
#include "Game/EventKit/Level/LossAversionConfig.h"

namespace Tarrowby {

using namespace Norvex;

int32_t LossAversionConfig::GetPriority(std::string_view lossAversionId) const {
    const int32_t *priority = priorities.Find(lossAversionId);
    return priority ? *priority : -1;
}

void LossAversionConfig::FromObject(const Value &value) {
    if (!value.IsDictionary())
        return;
    *this = LossAversionConfig();
    std::vector<std::string> ids;
    ConfigReader(value)
        .ReadDefaulted("enabled", Enabled)
        .ReadDefaulted("rusRequired", RusRequired)
        .ReadDefaulted("backButtonEnabled", BackButtonEnabled)
        .Read("priority", ids, As::TextOnly);
    // Counts down from the list's length: of three ids, the first gets 2 and the last 0. An empty
    // id uses up no number.
    int32_t next = int32_t(ids.size());
    for (const std::string &id : ids) {
        if (!id.empty())
            priorities[id] = --next;
    }
}

}
