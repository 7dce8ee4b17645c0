/*
 * Registers the analytics fields about level, round, board, tuning and leaderboard, each with a
 * function that works out the value when it is called. Fields that depend on where the player is
 * go through GetProvider(), which picks one of three providers held here. The others ask the user,
 * the live services or LoadedLevel, which leads to the figures of the event handler and to the
 * tuning records and mechanics of the board. A function that takes a RoundEndEvent ties its field
 * to the end of a round, while one that takes a pointer to an event also copes without it.
 */
#include "Game/Analytics/Levels/LevelDataSource.h"

#include "Game/Analytics/AnalyticsUtil.h"
#include "Game/Analytics/Levels/LevelAnalyticsEventsHandler.h"
#include "Game/Analytics/Levels/LoadedLevel.h"
#include "Game/Events/TaskFields.h"
#include "Game/Events/TrackedEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Levels/LevelStateManager.h"
#include "Game/LiveEvents/WinStreak/IWinStreakManager.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/LevelUtil.h"
#include "Game/Player/User.h"
#include "MatchGame/Mechanics/Difficulty/Cascades/CascadesGenerator.h"
#include "MatchGame/Mechanics/Difficulty/Cascades/CascadesGeneratorV2.h"
#include "MatchGame/Presentation/ILevelManager.h"
#include "MatchGame/Simulator/MechanicTuningData.h"

#include "Engine/UI/Layout/ScreenManager.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"
#include "StorekitSdk/StorekitRecords.h"

namespace Tarrowby {

using MatchGame::DynamicColorWeightsTuningData;
using MatchGame::EveryoneHardDeltaTuningData;
using Norvex::ServiceRef;

// Keeps "no value" apart from zero: an absent number becomes an empty Value, while 0 becomes
// Value(0).
static Value ValueOrNone(std::optional<int32_t> value) { return value ? Value(*value) : Value(); }

// Many of the functions registered here capture this, so the object must stay at its address for
// as long as fields can be asked for.
LevelDataSource::LevelDataSource() {
    ProvideProgress();
    ProvideRound();
    ProvideBoard();
    ProvideTuning();
    ProvideRanking();
}

bool LevelDataSource::InLevel() { return LoadedLevel::IsThere(); }

// Decides anew on each call, so a field follows the player from the popup into the level without
// being registered again. The level is tested first and so wins over the popup. The reference is
// to a member and is valid as long as this object.
const ILevelDataProvider &LevelDataSource::GetProvider() const {
    if (InLevel())
        return inLevelProvider;
    const ServiceRef<IGameController> flow;
    // The controller may be missing, and the player then counts as being elsewhere.
    if (flow && flow->IsInState(GameControllerState::SHOW_PRE_LEVEL_POPUP_STATE))
        return preLevelProvider;
    return outOfLevelProvider;
}

// Comes from the user and not from the loaded level, so it has a value outside levels too. A User
// service must exist, as there is no fallback.
int32_t LevelDataSource::LevelCD() const { return ServiceRef<User>()->UnlockedLevel(); }

// A reward without a tracking name goes by its own key, so the item is still named. The quantity
// is handed over as text.
Kelvane::StorekitSdk::StorekitItemDetails LevelDataSource::DetailsOf(const Norvex::RewardModel &reward) const {
    return {AnalyticsUtil::GetItemTrackingName(reward).value_or(reward.Key),
            ToText(AnalyticsUtil::GetItemTrackingQuantity(reward))};
}

// --- Level and progress ---
void LevelDataSource::ProvideProgress() {
    Provide({"level_cd"}, [this] { return LevelCD(); });
    // Reported as 1 or 0. With >= an unlocked level beyond the maximum counts as well: 101 of 100
    // gives 1, 99 of 100 gives 0.
    Provide({"last_level"}, [] {
        const User &user = *ServiceRef<User>();
        return int32_t(user.UnlockedLevel() >= user.MaxLevel());
    });
    Provide({"last_stage"}, [] {
        const User &user = *ServiceRef<User>();
        return int32_t(user.UnlockedEpisode() >= user.MaxEpisode());
    });
    // Without a user interface service the answer is "portrait".
    Provide({"orientation"}, [] {
        const ServiceRef<Norvex::IUserInterfaceService> ui;
        return ui && ui->ScreenManager().IsLandscape() ? "landscape" : "portrait";
    });
    // Needs this, unlike its neighbours, because PgbArray stores the event it finds in a member.
    Provide({"pgb_array"}, [this] { return PgbArray(); });
    ProvideOfLevel<&ILevelDataProvider::RoomID>({"room_id"});
    ProvideOfLevel<&ILevelDataProvider::Round>({"round_id"});
    ProvideOfLevel<&ILevelDataProvider::LevelVersion>({"level_version"});
    ProvideOfLevel<&ILevelDataProvider::LevelHash>({"level_hash"});
    ProvideOfLevel<&ILevelDataProvider::LevelTypeTags>({"level_type"});
    Provide({"level_difficulty"}, []() -> Value {
        if (!InLevel())
            return {};
        // The figure is stored as a number: 1, for example, is reported as "Hard". Anything that
        // is not an int32_t becomes -1, which matches no case, so the field stays empty instead of
        // showing a wrong difficulty.
        const Value &difficulty = LoadedLevel::Figures().LastLevelData()["level_difficulty"];
        switch (LevelDifficultyEnum(difficulty.Is<int32_t>() ? difficulty.Get<int32_t>() : -1)) {
        case LevelDifficultyEnum::Normal:
            return "Normal";
        case LevelDifficultyEnum::Hard:
            return "Hard";
        case LevelDifficultyEnum::Extreme:
            return "Extreme";
        }
        return {};
    });
    Provide({"new_mechanics"}, [] {
        // A missing module counts as false.
        const auto *const state = ServiceRef<MatchGame::ILevelManager>()->GetModule<LevelStateManager>();
        return state && state->HadNewMechanicsActiveWhenPlaying;
    });
}

// --- How the round went ---
void LevelDataSource::ProvideRound() {
    ProvideOfLevel<&ILevelDataProvider::StarsWon>({"stars_won"});
    // If an event comes with the request, it alone decides: when its Score() is empty the field is
    // empty too, and the provider is not asked. The provider answers only when there is no event.
    Provide({"score"},
            [this](const IScoreEvent *event) { return event ? ValueOrNone(event->Score()) : GetProvider().Score(); });
    Provide({"result_type"}, [this](const RoundEndEvent &event) { return GetProvider().ResultType(event); });
    // The comparison yields 1 for a win and 0 otherwise, so a won attempt is not counted as a
    // failure. With 3 attempts, a win gives 3 - 1 = 2 and a loss gives 3.
    Provide({"fail_num"}, [](const RoundEndEvent &event) {
        return InLevel() ? LevelAttemptsHelper::GetCurrentLevelAttemptsForDb() - (event.ResultType == LevelEndType::Win)
                         : 0;
    });
    // In whole seconds.
    Provide({"round_tm"}, [] { return InLevel() ? LoadedLevel::Figures().LastLevelData()["round_tm"] : Value(); });
    Provide({"coin_spend"}, [] { return InLevel() ? LoadedLevel::Figures().LastLevelData()["coin_spend"] : Value(); });
    // Asks inLevelProvider even if the player has already left the level: it still knows these counts.
    Provide({"pregame"}, [this](const RoundEndEvent &) { return inLevelProvider.PregameBoostersUsed(); });
    Provide({"ingame"}, [this](const RoundEndEvent &) { return inLevelProvider.IngameBoostersUsed(); });
    Provide({"postgame"}, [this](const RoundEndEvent &) { return inLevelProvider.PostgameBoostersUsed(); });
    ProvideOfRound<&ILevelDataProvider::RecommendedBoosters>({"rec_boosters"});
    ProvideOfRound<&ILevelDataProvider::RecommendedBoostersUsed>({"rec_boosters_used"});
    ProvideOfRound<&ILevelDataProvider::DesperateBuyInfo>({"db_info"});

    ProvideOfLevel<&ILevelDataProvider::InitMoves>({"init_moves"});
    ProvideOfLevel<&ILevelDataProvider::MovesLeft>({"moves_left"});
    // One value under three names. Reports may use any of them, so removing a name removes a
    // field.
    ProvideOfRound<&ILevelDataProvider::TotalMoves>({"tot_moves", "moves", "totalMoves"});
    Provide({"level_design_moves"},
            [] { return InLevel() ? LoadedLevel::Figures().LastLevelData()["level_design_moves"] : Value(); });
    ProvideOfLevel<&ILevelDataProvider::G1>({"g1"});
    ProvideOfLevel<&ILevelDataProvider::G2>({"g2"});
    ProvideOfLevel<&ILevelDataProvider::G3>({"g3"});
    ProvideOfLevel<&ILevelDataProvider::G4>({"g4"});
    // The event is not read. Its place in the parameter list is what limits the field to the end
    // of a round.
    Provide({"g_array"}, [](const RoundEndEvent &) {
        return InLevel() ? LoadedLevel::Figures().LastLevelData()["g_array"] : Value();
    });
    // Filled only after a loss in a level; for other results the list is null, not empty.
    Provide({"remaining_items"}, [](const RoundEndEvent &event) {
        return InLevel() && event.ResultType == LevelEndType::Lose ? LoadedLevel::Figures().BuildRemainingItemData()
                                                                   : List(nullptr);
    });
}

// --- What was done on the board ---
void LevelDataSource::ProvideBoard() {
    ProvideOfRound<&ILevelDataProvider::TutorialScreens>({"tutorial_screens"});
    ProvideOfRound<&ILevelDataProvider::BreakerTap>({"breaker_tap"});
    ProvideOfRound<&ILevelDataProvider::MatchSquare>({"match_square"});
    ProvideOfRound<&ILevelDataProvider::MatchBomb>({"match_bomb"});
    ProvideOfRound<&ILevelDataProvider::Match4>({"match_4"});
    ProvideOfRound<&ILevelDataProvider::Match5>({"match_5"});
    ProvideOfRound<&ILevelDataProvider::Combinations>({"combinations"});
    ProvideOfRound<&ILevelDataProvider::Matches>({"matches"});
    ProvideOfRound<&ILevelDataProvider::Explosiveness>({"explosiveness"});
    ProvideOfRound<&ILevelDataProvider::BlocksCollected>({"blocks_collected"});
    ProvideOfRound<&ILevelDataProvider::ObjectivesCollected>({"objectives_collected"});
    ProvideOfRound<&ILevelDataProvider::BreakersUsed>({"breakers_used"});
    // Counters like this one fall back to 0 outside a level, whereas fields that hold a Value or a
    // Dictionary fall back to empty or null.
    Provide({"no_moves_shuffle"},
            [] { return InLevel() ? ServiceRef<MatchGame::ILevelManager>()->NumNoMoveShuffle : 0; });
    Provide({"spawn_qty"}, [] { return InLevel() ? LoadedLevel::Figures().QuestSpawnedPieces : 0; });
    Provide({"spawn_collected"}, [] { return InLevel() ? LoadedLevel::Figures().QuestSpawnedPiecesCollected : 0; });
    Provide({"GPT"}, [] { return InLevel() ? LoadedLevel::Figures().GPT() : Dictionary(nullptr); });
}

namespace {

// Gives 1 or 0. The level is checked here because MechanicOf itself looks only for a board, not
// for whether the player is in a level.
template <typename Generator>
int32_t DidCascade() {
    const auto *const generator = LevelDataSource::InLevel() ? LoadedLevel::MechanicOf<Generator>() : nullptr;
    return generator && generator->DidCascade();
}
// Does not ask InLevel(), so the count is available as long as there is a current board. Without a
// board or this generator it is 0.
template <typename Generator>
int32_t Activations() {
    const auto *const generator = LoadedLevel::MechanicOf<Generator>();
    return generator ? generator->CascadeGeneratorActivationNum() : 0;
}
template <typename Generator>
int32_t InducedCascades() {
    const auto *const generator = LoadedLevel::MechanicOf<Generator>();
    return generator ? generator->InducedCascadeNum() : 0;
}

}

// --- How the level was tuned to the player ---
void LevelDataSource::ProvideTuning() {
    ProvideOfLevel<&ILevelDataProvider::RCWInfo>({"rcw"});
    // No check of InLevel() is needed for the fields that use Tuning, as it returns null outside a
    // level.
    Provide({"ehd"}, [] {
        const auto *const tuning = LoadedLevel::Tuning<EveryoneHardDeltaTuningData>();
        return tuning ? int32_t(RoundHalfEven(tuning->moveModifier)) : 0;
    });
    Provide({"cw"}, [] {
        const auto *const tuning = LoadedLevel::Tuning<EveryoneHardDeltaTuningData>();
        return tuning ? tuning->consecutiveWins : 0;
    });
    Provide({"ls"}, [] {
        const auto *const tuning = LoadedLevel::Tuning<EveryoneHardDeltaTuningData>();
        return tuning ? tuning->consecutiveLosses : 0;
    });
    // Turns percent into a fraction, so 35 becomes 0.35. The divisor is written 100.0 so that the
    // division keeps its fraction whatever type the ratio has.
    Provide({"flp"}, [] {
        const auto *const tuning = LoadedLevel::Tuning<DynamicColorWeightsTuningData>();
        return tuning ? tuning->dynamicRatio / 100.0 : 0.0;
    });
    Provide({"lmd"}, [] { return LevelMoveDeltas(); });

    using MatchGame::CascadesGenerator;
    using MatchGame::CascadesGeneratorV2;
    // Mind the numbering: the "v3" fields read CascadesGenerator, which has no number in its name,
    // and the "v2" fields read CascadesGeneratorV2.
    Provide({"CACD_v3"}, [] { return DidCascade<CascadesGenerator>(); });
    Provide({"cascade_generator_v3_activation_num"}, [] { return Activations<CascadesGenerator>(); });
    Provide({"induced_cascade_num_v3"}, [] { return InducedCascades<CascadesGenerator>(); });
    Provide({"CACD_v2"}, [] { return DidCascade<CascadesGeneratorV2>(); });
    Provide({"cascade_generator_v2_activation_num"}, [] { return Activations<CascadesGeneratorV2>(); });
    Provide({"induced_cascade_num_v2"}, [] { return InducedCascades<CascadesGeneratorV2>(); });
}

// --- Leaderboard ---
void LevelDataSource::ProvideRanking() {
    Provide({"leader_snapshot"},
            [] { return InLevel() ? LoadedLevel::Figures().LeaderSnapshot() : Dictionary(nullptr); });
    // Follows the same rule as "score": an event without a leaderboard score leaves the field
    // empty, and the figures of the level are used only when there is no event.
    Provide({"leaderboard_score"}, [](const ILeaderboardDataEvent *event) {
        return event ? ValueOrNone(event->LeaderboardScore())
                     : Value(InLevel() ? LoadedLevel::Figures().LeaderboardScore() : 0);
    });
    Provide({"leaderboard_rank"}, [] { return InLevel() ? LoadedLevel::Figures().LeaderboardRank() : 0; });
}

// Collects records from four sources in turn: running timed boosters, boosters chosen from stock,
// win streak boosters and unlimited lives. Names are not merged, so one booster may appear several
// times, told apart by "type" and "source".
List LevelDataSource::PgbArray() {
    const User &user = *ServiceRef<User>();
    const List records;
    for (const std::string &name : Boosters::PreGameBoosters()) {
        // A booster that the inventory doesn't know is left out.
        const IBooster *const booster = user.GetComponent<Inventory>()->Boosters()[name];
        if (!booster)
            continue;
        // Not an alternative to the stock check below: a booster that is both timed and chosen
        // twice gives a "timed" record and a "storable" one with quantity 2.
        if (booster->IsTimeModifierActive()) {
            const std::optional<std::string> history = booster->TimedModifierActivationHistory();
            records.Add(Dictionary{{"item_cd", name},
                                   {"type", "timed"},
                                   {"source", "timedReward"},
                                   {"duration(seconds)", booster->ModifierTimeLeft()},
                                   {"activation_history", history ? Value(*history) : Value()}});
        }
        // A count of 0 means the booster wasn't chosen and gives no record.
        if (const int32_t count = LoadedLevel::Figures().ChosenBoosters(name); count >= 1)
            records.Add(Dictionary{{"item_cd", name}, {"type", "storable"}, {"source", "pgb"}, {"quantity", count}});
    }
    // These records carry no quantity; each name that the streak gives adds one record.
    if (const ServiceRef<IWinStreakManager> streaks; streaks) {
        for (const std::string &name : streaks->GetCurrentTierBoosters())
            records.Add(Dictionary{{"item_cd", name}, {"type", "immediate"}, {"source", "winStreak"}});
    }
    // Looked up again on each call, replacing the event kept from the call before.
    unlimitedLivesEvent = ServiceRef<Norvex::ITimeboxService>()->GetEvent("UnlimitedLives");
    // A missing event counts as one with no time left, and neither adds a record.
    const int64_t timeLeft = unlimitedLivesEvent ? unlimitedLivesEvent->TimeLeft() : 0;
    if (timeLeft > 0)
        records.Add(Dictionary{{"item_cd", "UnlimitedLives"}, {"type", "timed"}, {"duration(seconds)", timeLeft}});
    return records;
}

// How the level's tuning changes the number of moves. If several records of one class tune the level, the first counts.
Dictionary LevelDataSource::LevelMoveDeltas() {
    const Dictionary deltas;
    const auto *const tuning = LoadedLevel::Tuning<EveryoneHardDeltaTuningData>();
    // Tested before rounding, so a modifier of 0.3 is still reported, with the value 0.
    if (tuning && tuning->moveModifier != 0)
        deltas.Set("ehd", int32_t(RoundHalfEven(tuning->moveModifier)));
    const auto *const delta = LoadedLevel::Tuning<MatchGame::Tuning::LevelDelta>();
    // A fixed move count takes precedence over an adjustment. With moveCount 25 and moveAdjustment
    // 3 only "lmd_move_cnt" is set, to 25; with 0 and 3 only "lmd_move_adj" is set, to 3.
    if (delta && delta->moveCount >= 1)
        deltas.Set("lmd_move_cnt", delta->moveCount);
    else if (delta && delta->moveAdjustment != 0)
        deltas.Set("lmd_move_adj", delta->moveAdjustment);
    return deltas;
}

// Names both bases, in line with the class declaration; a base added there belongs here as well.
void LevelDataSource::Describe(TypeDescription<LevelDataSource> type) {
    type.Base<AnalyticsDataSource>().Interface<IPurchaseDataSource>();
}
DESCRIBED_TYPE(LevelDataSource, "Tarrowby.LevelDataSource")

}
