/*
 * Registers analytics fields about live events and about clicks on the island's best players, with
 * one small data source for each feature. The constructors tie field names to lambdas, and the
 * event type given there says which analytics event a field belongs to. No lambda keeps a result:
 * the model or service is looked up again at each call, and an empty optional, Dictionary or Value
 * is returned when there is nothing to tell. FindActiveEvent skips events that aren't running
 * while FindEvent doesn't, so exchanging them changes when a field is told.
 */
#include "Game/Analytics/Sources/LiveEventLookup.h"
#include "Game/ChefOfTheIsland/IKingOfTheIslandManager.h"
#include "Game/EventKit/BaseEventTracking.h"
#include "Game/Events/PlayerEvents.h"
#include "Game/Events/TrackedEvents.h"
#include "Game/FomoBox/IFomoBoxService.h"
#include "Game/LiveEvents/CrownRace/ICrownRacePVPModel.h"
#include "Game/LiveEvents/FlexibleSideContent/FlexibleSideContentGemModel.h"
#include "Game/LiveEvents/FlexibleSideContent/FlexibleSideContentLevelProgression.h"
#include "Game/LiveEvents/HintWords/IHintWordsQuestModel.h"
#include "Game/LiveEvents/Leaderboards/ILeaderboardModels.h"
#include "Game/LiveEvents/NewMechanicsReveal/INewMechanicsRevealQuestModel.h"
#include "Game/LiveEvents/SuperRainbowCake/ISuperRainbowCakeQuestModel.h"
#include "Game/LiveEvents/TreasureHunt/ITreasureHuntModels.h"
#include "Game/OutOfMoves/DesperateBuyPopupV2.h"
#include "Game/Pets/Costumes/IPetsTokenSubQuestModel.h"
#include "Game/Player/LevelUtil.h"
#include "Game/Player/Levels.h"
#include "Game/Player/User.h"

#include "Engine/Analytics/AnalyticsDataSource.h"
#include "Engine/Analytics/ClickEvents.h"
#include "Engine/UI/Screens/Popup.h"
#include "Foundation/Describe.h"
#include "MatchGame/Levels/IBoardStatsCollector.h"

#include <algorithm>

// How the live events that are running stand.
namespace Tarrowby {

using namespace Norvex;

// Tells at the end of a round whether the quest's bonus was activated, as 1 or 0. Without a
// running quest the field has no value, so a 0 means that the quest was there and the bonus
// wasn't.
class HintWordsDataSource final : public AnalyticsDataSource {
public:
    HintWordsDataSource() {
        Provide<RoundEndEvent>({"hintwords_timed_bonus"}, [](const RoundEndEvent &) {
            const auto *const words = FindActiveEvent<IHintWordsQuestModel>();
            return words ? std::optional(words->BonusActivated() ? 1 : 0) : std::nullopt;
        });
    }
    static void Describe(TypeDescription<HintWordsDataSource> type) { type.Base<AnalyticsDataSource>(); }
};
DESCRIBED_TYPE(HintWordsDataSource, "Tarrowby.HintWordsDataSource")

// Which crown the round has earned.
class CrownRaceDataSource final : public AnalyticsDataSource {
public:
    CrownRaceDataSource() {
        // The four names differ, so at most one of these fields is 1 for a round; the others are
        // 0.
        ProvideCrown("cr_gold_crown_num", "gold");
        ProvideCrown("cr_silver_crown_num", "silver");
        ProvideCrown("cr_bronze_crown_num", "bronze");
        ProvideCrown("cr_copper_crown_num", "copper");
    }
    static void Describe(TypeDescription<CrownRaceDataSource> type) { type.Base<AnalyticsDataSource>(); }

private:
    void ProvideCrown(std::string_view name, std::string_view crown) {
        // The lambda keeps only a view of the crown's name, so callers must pass text that
        // outlives this object, as string literals do.
        Provide({name}, [crown](const RoundEndEvent &event) -> std::optional<int32_t> {
            // Whether the race is still running isn't asked, so one that ended during the round
            // can still be told.
            const auto *const race = FindEvent<ICrownRacePVPModel>();
            if (!race)
                return std::nullopt;
            // The crown alone isn't enough, as it is the last one received, whichever round that
            // was. A round that wasn't won gives 0 in all four fields.
            return event.ResultType == LevelEndType::Win && race->LastCrownReceived() == crown ? 1 : 0;
        });
    }
};
DESCRIBED_TYPE(CrownRaceDataSource, "Tarrowby.CrownRaceDataSource")

// Summaries that events give of themselves. A round that begins is counted in them already, and is taken off again.
class EventDataSummaryDataSource final : public AnalyticsDataSource {
public:
    EventDataSummaryDataSource() {
        ProvideSummary<ISuperRainbowCakeQuestModel>("SuperRainbowCakeQuestModel", {"rounds_since_start"});
        ProvideSummary<IRainbowCakeLeaderboardGemPvpModel>("RainbowCakeLeaderboardGemPvpModel",
                                                           {"rclb_round", "rclb_src_round"});
        Provide<RoundStartEvent>({"data"},
                                 [](const RoundStartEvent &) { return SummaryOf<IBattleLeaderboardGemModel>(); });
        Provide<RoundEndEvent>({"fomobox"}, [](const RoundEndEvent &) {
            const ServiceRef<IFomoBoxService> boxes;
            return boxes && boxes->Enabled() ? boxes->GetRoundEndTrackingData() : nullptr;
        });
    }
    static void Describe(TypeDescription<EventDataSummaryDataSource> type) { type.Base<AnalyticsDataSource>(); }

private:
    template <typename Model>
    void ProvideSummary(std::string_view name, const std::vector<std::string_view> &roundCounts) {
        // Copies the list of counter names into the lambda, which outlives the argument.
        Provide<RoundStartEvent>({name}, [roundCounts](const RoundStartEvent &) {
            const Dictionary summary = SummaryOf<Model>();
            for (const std::string_view count : roundCounts) {
                const Value *const rounds = summary ? summary.Find(count) : nullptr;
                // Counters that are absent or not integers stay untouched. An rclb_round of 3 is
                // told as 2, and 0 remains 0.
                if (rounds && rounds->IsInteger())
                    summary.Set(count, std::max(0, Convert<int32_t>(*rounds) - 1));
            }
            return summary;
        });
        // Nothing is taken off here: a count of 3 that was told as 2 when the round began is told
        // as 3 when it ends.
        Provide<RoundEndEvent>({name}, [](const RoundEndEvent &) { return SummaryOf<Model>(); });
    }
    // A copy. None for an event that isn't running, or that has nothing to say.
    template <typename Model>
    static Dictionary SummaryOf() {
        Model *const model = FindActiveEvent<Model>();
        const auto *const tracking =
            model ? model->template GetComponent<IEventTrackingDataSummaryProvider>() : nullptr;
        const Dictionary summary = tracking ? tracking->GetTrackingDataSummary(model) : nullptr;
        // The caller changes counters in the result, so it gets a clone and the event's dictionary
        // keeps its values. An empty summary is turned into null, which callers then treat like an
        // event that isn't running.
        return summary && !summary.IsEmpty() ? Value(summary).Clone().AsDictionary() : nullptr;
    }
};
DESCRIBED_TYPE(EventDataSummaryDataSource, "Tarrowby.EventDataSummaryDataSource")

// The event whose levels the player plays.
class FscRoundEventDataSource final : public AnalyticsDataSource {
public:
    FscRoundEventDataSource() {
        Provide<RoundStartEvent>({"FscEventData"}, [](const RoundStartEvent &) { return EventData(); });
        Provide<RoundEndEvent>({"FscEventData"}, [](const RoundEndEvent &) { return EventData(); });
    }
    static void Describe(TypeDescription<FscRoundEventDataSource> type) { type.Base<AnalyticsDataSource>(); }

private:
    static Dictionary EventData() {
        // The model comes from the level progression and not from the list of events, so another
        // event of the same kind that happens to run isn't told by mistake. A model that is no
        // longer active counts as none.
        const FlexibleSideContentGemModel *const model = FlexibleSideContentLevelProgression::CurrentGemModel();
        if (!model || !model->IsActive())
            return nullptr;
        const Dictionary data{{"fsc_event_id", model->GemUserEvent()->Id},
                              {"fsc_event_uuid", model->GemUserEvent()->Uuid},
                              {"fsc_current_round", model->CurrentRound()},
                              {"fsc_current_win_count", model->CurrentWinCount()},
                              {"fsc_max_tiers", model->MaxAvailableTiers()}};
        // The theme is optional: without one in the config, the key is left out instead of being
        // sent empty.
        const std::string theme = model->ConfigData<std::string>(FlexibleSideContentConstants::THEME_BUNDLE, "");
        if (!theme.empty())
            data.Set("fsc_theme", theme);
        return data;
    }
};
DESCRIBED_TYPE(FscRoundEventDataSource, "Tarrowby.FscRoundEventDataSource")

// How the player stands on the island whose best players he wants to see.
class KingOfTheIslandDataSource final : public AnalyticsDataSource {
public:
    KingOfTheIslandDataSource() {
        Provide({"stars_possible"}, [](const AppItemClickedEvent &event) -> std::optional<int32_t> {
            const std::optional<int32_t> island = TargetIsland(event);
            if (!island)
                return std::nullopt;
            const auto [first, last] = LevelUtil::GetEpisodeLevelRange(*island);
            // The range includes both its ends, hence the + 1: levels 21 to 40 are 20 levels.
            return LevelUtil::MAX_STARS_PER_LEVEL * (last - first + 1);
        });
        Provide({"stars_earned"}, [](const AppItemClickedEvent &event) -> std::optional<int32_t> {
            const std::optional<int32_t> island = TargetIsland(event);
            if (!island)
                return std::nullopt;
            const auto [first, last] = LevelUtil::GetEpisodeLevelRange(*island);
            const ServiceRef<User> player;
            const Levels &results = *player->GetComponent<Levels>();
            // Adds up the levels of the island that are unlocked. For levels 21 to 40 with 30
            // unlocked, it reads 21 to 30. On an island that the player hasn't reached, the loop
            // doesn't run and the sum is 0, while stars_possible still tells the full number.
            int32_t stars = 0;
            // Asking for a later one would begin its record.
            for (int32_t level = first; level <= std::min(last, player->UnlockedLevel()); ++level)
                stars += results[level].Stars();
            return stars;
        });
        Provide({"chef_of_the_island"}, [](const AppItemClickedEvent &event) -> std::optional<bool> {
            const std::optional<int32_t> island = TargetIsland(event);
            if (!island)
                return std::nullopt;
            const ServiceRef<IKingOfTheIslandManager> kings;
            // Compares the objects themselves, not names or ids: the king's user has to be the
            // very object that LocalPlayer returns.
            return kings->GetKingOfTheIsland(*island).user.get() == kings->LocalPlayer();
        });
    }
    static void Describe(TypeDescription<KingOfTheIslandDataSource> type) { type.Base<AnalyticsDataSource>(); }

private:
    // None for any other click.
    static std::optional<int32_t> TargetIsland(const AppItemClickedEvent &event) {
        if (event.itemID != "king_of_the_island")
            return std::nullopt;
        const auto &island = ServiceRef<IKingOfTheIslandManager>()->TargetIslandHeader();
        // With no target island, all three fields are left out together, since each of them asks
        // here first.
        return island ? std::optional(island->islandID) : std::nullopt;
    }
};
DESCRIBED_TYPE(KingOfTheIslandDataSource, "Tarrowby.KingOfTheIslandDataSource")

class NewMechanicsRevealDataSource final : public AnalyticsDataSource {
public:
    NewMechanicsRevealDataSource() {
        Provide({"new_mechanics_reveal_portal_open"}, [](const RoundEndEvent &) {
            // The answer is about the beginning of the last level, so the event needn't be running
            // any more; FindEvent doesn't ask for that.
            const auto *const reveal = FindEvent<INewMechanicsRevealQuestModel>();
            return reveal ? std::optional(reveal->PortalWasOpenOnBeginningOfTheLastLevelPlayed()) : std::nullopt;
        });
    }
    static void Describe(TypeDescription<NewMechanicsRevealDataSource> type) { type.Base<AnalyticsDataSource>(); }
};
DESCRIBED_TYPE(NewMechanicsRevealDataSource, "Tarrowby.NewMechanicsRevealDataSource")

// The tokens for pets that the level has shown, and those that were collected.
class PetTokenDataSource final : public AnalyticsDataSource {
public:
    PetTokenDataSource() {
        // Takes no event, so the field isn't limited to one kind.
        Provide({"shards"}, [] {
            const ServiceRef<MatchGame::IBoardStatsCollector> counts;
            const Dictionary shards;
            // Quests that aren't running are included, as their state isn't checked. Each one
            // writes under its own TrackingKey, which therefore has to differ between quests.
            for (const auto *const quest :
                 ServiceRef<IEventModelManager>()->GetEventsByType<IPetsTokenSubQuestModel>()) {
                const std::string kind = quest->ObjectType();
                const std::string variant = quest->Variant();
                // The board's counts are kept by block name and variant, so both are needed to
                // tell apart quests that collect the same kind of block.
                shards.Set(quest->TrackingKey(),
                           Dictionary{{"amountCollected", counts->GetBlocksCollectedByName(kind, variant)},
                                      {"amountSpawned", counts->GetBlocksSpawnedByName(kind, variant)}});
            }
            // With no such quest, an empty Value is returned in place of an empty dictionary.
            return shards.IsEmpty() ? Value() : Value(shards);
        });
    }
    static void Describe(TypeDescription<PetTokenDataSource> type) { type.Base<AnalyticsDataSource>(); }
};
DESCRIBED_TYPE(PetTokenDataSource, "Tarrowby.PetTokenDataSource")

// The time that is left for the present task, in seconds. Of popups only the offer of more moves tells it.
class TreasureHuntV2DataSource final : public AnalyticsDataSource {
public:
    TreasureHuntV2DataSource() {
        // The same field name serves three events: the end of a round here, and the display and
        // the click of a popup below.
        Provide<RoundEndEvent>({"th_timer_remaining"}, [](const RoundEndEvent &) { return SecondsLeft(); });
        ProvideForPopup<PopupDisplayedEvent>();
        ProvideForPopup<PopupClickEvent>();
    }
    static void Describe(TypeDescription<TreasureHuntV2DataSource> type) { type.Base<AnalyticsDataSource>(); }

private:
    template <typename Event>
    void ProvideForPopup() {
        Provide<Event>({"th_timer_remaining"}, [](const Event &event) {
            // The cast gives null for any other popup, and also when the event has no popup at
            // all.
            return dynamic_cast<const DesperateBuyPopupV2 *>(event.Popup) ? SecondsLeft() : std::nullopt;
        });
    }
    static std::optional<int32_t> SecondsLeft() {
        const auto *const hunt = FindActiveEvent<ITreasureHuntV2GemModel>();
        // The model counts in milliseconds. Dividing drops the remainder, so 59,999 becomes 59,
        // and 0 can still mean that part of a second is left. The division comes before the
        // narrowing to 32 bits, which could hold only about 24 days in milliseconds. No value
        // means that no hunt is running.
        return hunt ? std::optional(int32_t(hunt->GoalWindowTimeLeft() / 1000)) : std::nullopt;
    }
};
DESCRIBED_TYPE(TreasureHuntV2DataSource, "Tarrowby.TreasureHuntV2DataSource")

}
