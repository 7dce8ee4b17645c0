/*
 * Declares the asset that turns an event's model into analytics data, along with the constants for
 * that data. The Track methods accept the general event model, while the private GetData needs
 * this event's concrete model. Apart from static constants, the class declares no data of its own,
 * so what it reports has to come from the model and the arguments.
 */
#pragma once

#include "Game/EventKit/BaseEventTracking.h"
#include "Game/LiveEvents/LastBaker/IBattleLeaderboardModels.h"

#include "Foundation/Asset.h"

namespace Tarrowby {

// A forward declaration is enough here, because GetData takes the model by reference. Code that
// looks inside the model has to include its header.
class BattleLeaderboardGemModel;

// Reports to analytics when the player joins the event and how far he gets, and adds his rank to other analytics
// records.
class BattleLeaderboardGemTracking final : public DataAsset,
                                           public IBattleLeaderboardTracking,
                                           public IEventTrackingDataSummaryProvider {
public:
    static constexpr std::string_view pvpEventCategory = "pvp";
    static constexpr std::string_view LEADERBOARD_RANK = "leaderboard_rank";
    static constexpr std::string_view POINTS_COLLECTED = "points_collected";
    static constexpr std::string_view ACTION = "action";
    static constexpr std::string_view MULTIPLIER_TIER = "multiplier_tier";
    static constexpr std::string_view MULTIPLIER_VALUE = "multiplier_value";
    static constexpr std::string_view CURRENT_WINS = "current_wins";
    static constexpr std::string_view CURRENT_WIN_STREAK = "current_win_streak";
    static constexpr std::string_view TIER_REQUIREMENT = "tier_requirement";
    static constexpr std::string_view NEXT_ELIMINATION_DATETIME = "next_elimination_datetime";
    static constexpr std::string_view NEXT_ELIMINATION_RANK_THRESHOLD = "next_elimination_rank_threshold";
    static constexpr std::string_view BATTLE_LEADERBOARD_ZONE = "battle_leaderboard_zone";
    static constexpr std::string_view ELIMINATION = "elimination";
    static constexpr std::string_view PROMOTION = "promotion";

    // Ignores models of other events.
    void TrackStart(Norvex::IEventModel &model);
    // Does nothing in the first hundredth of the event's time.
    void TrackProgress(Norvex::IEventModel &model, int32_t scoreGain, std::string_view action);

    std::string GetEventDay(const IBattleLeaderboardGemModel &model) const override;
    // Takes a pointer, unlike the Track methods, so its signature allows a call without a model.
    Dictionary GetTrackingDataSummary(Norvex::IEventModel *model) const override;

    static void Describe(TypeDescription<BattleLeaderboardGemTracking> type);

private:
    // Static, so the result can't depend on the asset's fields. TrackProgress receives the same
    // scoreGain and action, whereas TrackStart has neither.
    static Dictionary GetData(const BattleLeaderboardGemModel &model, int32_t scoreGain, std::string_view action);
};

}
