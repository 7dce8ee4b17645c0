/*
 * Keeps a local copy of one team's values in step with its stored record. Reads come from the
 * copy. Each Set changes the copy, then writes all values marked in dirty if there is a record to
 * write to; otherwise the marks stay for a later Set.
 */
#include "Game/Leagues/LeaguesTeam.h"

#include "Game/Leagues/LeaguesModel.h"

namespace Tarrowby {

using Norvex::UntypedDictionaryHelper;

LeaguesTeam::LeaguesTeam(LeaguesModel &model, std::string seasonId, std::string teamId)
    : model(&model), seasonId(std::move(seasonId)), teamId(std::move(teamId)) {
    UpdateLocalDataFromStorage();
}

Dictionary LeaguesTeam::Record(bool isMade) const {
    return model && !model->SimNoModel() ? model->RecordOf(seasonId, teamId, isMade) : nullptr;
}

void LeaguesTeam::UpdateLocalDataFromStorage() {
    const Dictionary record = Record(false);
    if (!record)
        return;
    // A dirty value is newer than the stored one, so loading leaves it alone.
    for (const std::string_view key : LeaguesModel::TEAM_STORAGE_STATES)
        if (const Value *stored = record.Find(key); stored && !(dirty & LeaguesModel::GetTeamStorageFlag(key)))
            values.Set(key, *stored);
}

std::string LeaguesTeam::Text(std::string_view key) const {
    return UntypedDictionaryHelper::Get<std::string>(values, key, "");
}

int32_t LeaguesTeam::Number(std::string_view key) const {
    return UntypedDictionaryHelper::Get<int32_t>(values, key, 0);
}

void LeaguesTeam::Set(std::string_view key, const Value &value) {
    values.Set(key, value);
    dirty |= LeaguesModel::GetTeamStorageFlag(key);
    const Dictionary record = Record(true);
    if (!record)
        return;
    // If "n" was set without a record, a later Set of "s" writes both.
    for (const std::string_view changed : LeaguesModel::TEAM_STORAGE_STATES)
        if (dirty & LeaguesModel::GetTeamStorageFlag(changed))
            record.Set(changed, values[changed]);
    dirty = 0;
}

}
