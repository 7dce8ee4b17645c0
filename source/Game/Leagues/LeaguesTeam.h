#pragma once

#include "Foundation/Target.h"
#include "Foundation/Value.h"

#include <memory>
#include <vector>

namespace Tarrowby {

class LeaguesModel;

// One team of a season's standings. Its data are stored in the record that the leagues' model has of the season.
// Changes that are made before there is such a record are written with the first change after that.
class LeaguesTeam final {
public:
    // Where the team goes at the end of the season.
    static constexpr int32_t ZONE_PROMOTE = 1;
    static constexpr int32_t ZONE_MAINTAIN = 0;
    static constexpr int32_t ZONE_DEMOTE = -1;

    // Loads what is stored under the two ids.
    LeaguesTeam(LeaguesModel &model, std::string seasonId, std::string teamId);

    const std::string &SeasonId() const { return seasonId; }
    std::string ID() const { return Text("id"); }
    void SetID(const std::string &id) { Set("id", id); }
    // A number as text, or empty until the standings have been shown.
    std::string Rank() const { return Text("r"); }
    void SetRank(const std::string &rank) { Set("r", rank); }
    std::string Icon() const { return Text("ic"); }
    void SetIcon(const std::string &icon) { Set("ic", icon); }
    std::string Name() const { return Text("n"); }
    void SetName(const std::string &name) { Set("n", name); }
    std::string RewardIcon() const { return Text("rwd_ic"); }
    void SetRewardIcon(const std::string &icon) { Set("rwd_ic", icon); }
    int32_t Score() const { return Number("s"); }
    void SetScore(int32_t score) { Set("s", score); }
    // 1 for a made-up team, which the tutorial or testers use.
    int32_t Debug() const { return Number("db"); }
    void SetDebug(int32_t mark) { Set("db", mark); }

    void UpdateLocalDataFromStorage();

    // Neither of these two is stored.
    int32_t MotionZone = ZONE_MAINTAIN;
    bool MarkForDelete = false;

private:
    std::string Text(std::string_view key) const;
    int32_t Number(std::string_view key) const;
    void Set(std::string_view key, const Value &value);
    // The team's stored record; null if there is none, or if the model can't store any. With isMade, a missing one is
    // made.
    Dictionary Record(bool isMade) const;

    Ref<LeaguesModel> model;
    const std::string seasonId;
    const std::string teamId;
    Dictionary values;
    // The values that have changed but are not stored yet, as flags of their keys.
    int32_t dirty = 0;
};

using LeaguesTeams = std::vector<std::shared_ptr<LeaguesTeam>>;

}
