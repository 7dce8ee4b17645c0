#include "Game/Player/LevelStars.h"

#include "Game/Player/Levels.h"

#include "Engine/State/UntypedDictionaryHelper.h"

#include <algorithm>

namespace Tarrowby {

static constexpr char unknown = '-';

static std::string KeptStars(const Dictionary &state) {
    return ReadStored<std::string>(state, LevelStars::KEY, "", IfMissing::LeaveMissing);
}

std::optional<int32_t> LevelStars::Of(int32_t level) const {
    const std::string kept = KeptStars(state);
    std::optional<int32_t> best;
    if (level >= 1 && size_t(level) <= kept.size() && kept[size_t(level) - 1] >= '0' && kept[size_t(level) - 1] <= '9')
        best = kept[size_t(level) - 1] - '0';

    // A level that was only looked at has an empty record.
    const Dictionary record =
        Norvex::UntypedDictionaryHelper::GetSubSubDictionary(state, "levels", ToText(level), false, false);
    const int32_t stars = std::clamp(ReadStored<int32_t>(record, LevelData::STARS, 0, IfMissing::LeaveMissing), 0, 9);
    if (stars > 0 || ReadStored<int32_t>(record, LevelData::SCORE, 0, IfMissing::LeaveMissing) > 0)
        best = std::max(best.value_or(0), stars);
    return best;
}

void LevelStars::Keep(int32_t level) const {
    const std::optional<int32_t> stars = Of(level);
    if (level < 1 || !stars)
        return;
    std::string kept = KeptStars(state);
    kept.resize(std::max(kept.size(), size_t(level)), unknown);
    kept[size_t(level) - 1] = char('0' + *stars);
    WriteStored<std::string>(state, KEY, kept);
}

}
