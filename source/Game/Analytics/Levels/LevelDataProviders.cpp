/*
 * Answers questions about the current or last level at the moment they are asked, and stores
 * nothing itself. Figures of the attempt come from LevelAnalyticsEventsHandler through
 * LoadedLevel, and counts of matches and taps straight from the board's stats collector. The room,
 * the round and the level's definition come from the player's progression and the level payload.
 * The figures that the handler writes at the end of a round are complete only after its win, loss
 * or quit handler has run.
 */
#include "Game/Analytics/Levels/LevelDataProviders.h"

#include "Game/Analytics/Levels/LevelAnalyticsEventsHandler.h"
#include "Game/Analytics/Levels/LoadedLevel.h"
#include "Game/Boosters/ISuggestedBoosterManager.h"
#include "Game/Events/TrackedEvents.h"
#include "Game/Levels/GameMoves.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/LiveEvents/SideContent/FlexibleSideContentLevelProgression.h"
#include "Game/LiveEvents/TallCake/ITierChallengeModels.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/LevelUtil.h"
#include "Game/Player/Levels.h"
#include "Game/Player/User.h"
#include "MatchGame/Levels/IBoardStatsCollector.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using MatchGame::IBoardStatsCollector;
using MatchGame::ILevelManager;
using Norvex::ServiceRef;

// The reference points into the handler's dictionary, which the next level load replaces, so
// callers copy or convert the value at once. The handler keeps all of its keys present from the
// start.
static const Value &LastLevelData(std::string_view key) { return LoadedLevel::Figures().LastLevelData()[key]; }

// --- Room and round ---

Value InLevelDataProvider::RoomID() const {
    // Whatever FindRoom throws is logged and replaced by a fallback value, so a failed lookup does
    // not stop the caller from building the rest of its data.
    try {
        return FindRoom();
    } catch (...) {
        Norvex::CaughtExceptionLogger::Error<InLevelDataProvider>();
        return "";
    }
}

// Each kind of side content puts its own prefix before the level, which keeps its rooms apart from
// one another.
std::string InLevelDataProvider::FindRoom() {
    const auto &progression = *ServiceRef<User>()->GetComponent<ILevelProgressionManager>();
    const std::string level = ToText(progression.CurrentLevel());
    switch (progression.Type()) {
    case WorldType::BISCANE_WALK:
        return std::string(BiscaneWalkPrefix) + level;
    case WorldType::RAINBOW_RUN:
        return std::string(RainbowRunPrefix) + level;
    case WorldType::TIER_CHALLENGE: {
        const ServiceRef<Norvex::IQuestModelManager> quests;
        const auto *const challenge = quests ? quests->GetFirstActiveQuest<ITierChallengeQuestModel>() : nullptr;
        // The attempt is part of the room, so a level played again in a later attempt is a
        // different room. Attempt 2 at level 7 gives the prefix followed by "2_7". Without an
        // active challenge the attempt is taken as 1.
        return Format("{0}{1}_{2}", TierChallengePrefix, challenge ? challenge->AttemptCount() : 1, level);
    }
    case WorldType::FLEXIBLE_SIDE_CONTENT: {
        const FlexibleSideContentGemModel *const event = FlexibleSideContentLevelProgression::CurrentGemModel();
        // With event id 40, level 3 is "fsc_40_3"; without a current event it is "fsc_3".
        return event ? Format("fsc_{0}_{1}", event->GemUserEvent()->Id, level) : "fsc_" + level;
    }
    default:
        return LevelUtil::GetRoomIdFromLevel(progression.CurrentLevel());
    }
}

// Side content has no count of attempts here and reports 1. Otherwise the level is taken from the
// payload, which means the level that was loaded.
ILevelDataProvider::OptionalInt InLevelDataProvider::Round() const {
    const auto &progression = *ServiceRef<User>()->GetComponent<ILevelProgressionManager>();
    if (progression.IsSideContentActive())
        return 1;
    return progression.Levels()[ServiceRef<ILevelDataPayload>()->CurrentLevel()].Attempts();
}

// --- How the level went ---

Value InLevelDataProvider::StarsWon() const { return LastLevelData("stars_won"); }
Value InLevelDataProvider::Score() const { return LastLevelData("score"); }

// A result outside these three cases gives a null value.
Value InLevelDataProvider::ResultType(const RoundEndEvent &event) const {
    switch (event.ResultType) {
    case LevelEndType::Win:
        return "win";
    case LevelEndType::Lose:
        return "lose";
    case LevelEndType::Quit:
        return "quit";
    }
    return {};
}

// These three counters start at 0 with each level load and are kept apart by the moment of use, so
// their sum is the total for the attempt.
int32_t InLevelDataProvider::PregameBoostersUsed() const { return LoadedLevel::Figures().PreGameBoostersUsed(); }
int32_t InLevelDataProvider::IngameBoostersUsed() const { return LoadedLevel::Figures().InGameBoostersUsed(); }
int32_t InLevelDataProvider::PostgameBoostersUsed() const { return LoadedLevel::Figures().PostGameBoostersUsed(); }
// Both methods about recommended boosters ask the suggestion service directly and need it to
// exist.
ILevelDataProvider::BoosterCounts InLevelDataProvider::RecommendedBoosters() const {
    return ServiceRef<ISuggestedBoosterManager>()->BoostersSuggested();
}
ILevelDataProvider::BoosterCounts InLevelDataProvider::RecommendedBoostersUsed() const {
    return ServiceRef<ISuggestedBoosterManager>()->BoostersUsed();
}
List InLevelDataProvider::DesperateBuyInfo() const { return LoadedLevel::Figures().DbInfo(); }

// Has a value in each case: before the first level it is 0, and so it is for a level that was
// loaded without a board.
ILevelDataProvider::OptionalInt InLevelDataProvider::InitMoves() const {
    return LastLevelData("init_moves").Get<int32_t>();
}
ILevelDataProvider::OptionalInt InLevelDataProvider::TotalMoves() const {
    return LastLevelData("tot_moves").Get<int32_t>();
}
// Read live from the level's module, not from the stored figures. Empty if the level has no
// GameMoves module, which is not the same as 0 moves left.
ILevelDataProvider::OptionalInt InLevelDataProvider::MovesLeft() const {
    const GameMoves *const moves = ServiceRef<ILevelManager>()->GetModule<GameMoves>();
    return moves ? OptionalInt(moves->GetValue()) : std::nullopt;
}
// Rounds in the same way as CollectMoves, so this number agrees with the last entry in "g_array"
// if the goal hasn't changed since. A ratio of 62.5 gives 62. Empty if the goal has no ratio.
ILevelDataProvider::OptionalInt InLevelDataProvider::RoundedGoal(int32_t index) {
    const std::optional<float> ratio = ServiceRef<ILevelManager>()->GoalRatio(index);
    return ratio ? OptionalInt(int32_t(RoundHalfEven(*ratio))) : std::nullopt;
}

// --- What was done on the board ---

static const IBoardStatsCollector &Counts() { return *ServiceRef<IBoardStatsCollector>(); }

// The counters from here to Explosiveness are read from the collector at the time of the call, so
// during a level they show its state so far.
ILevelDataProvider::OptionalInt InLevelDataProvider::TutorialScreens() const { return Counts().TutorialsShown(); }
ILevelDataProvider::OptionalInt InLevelDataProvider::BreakerTap() const { return Counts().TappablesTapped(); }
ILevelDataProvider::OptionalInt InLevelDataProvider::MatchSquare() const { return Counts().MatchSquaresMade(); }
ILevelDataProvider::OptionalInt InLevelDataProvider::Match4() const { return Counts().Match4sMade(); }
ILevelDataProvider::OptionalInt InLevelDataProvider::MatchBomb() const { return Counts().MatchTLsMade(); }
ILevelDataProvider::OptionalInt InLevelDataProvider::Match5() const { return Counts().Match5sMade(); }
ILevelDataProvider::OptionalInt InLevelDataProvider::Combinations() const { return Counts().CombosMade(); }
ILevelDataProvider::OptionalInt InLevelDataProvider::Matches() const { return Counts().MatchesMade(); }
ILevelDataProvider::OptionalInt InLevelDataProvider::Explosiveness() const { return Counts().Explosiveness(); }
// This and the next two are snapshots that CollectRoundEndData takes. During a level they are
// still empty dictionaries, and afterwards a block that was not collected is usually just missing.
Value InLevelDataProvider::BlocksCollected() const { return LastLevelData("blocks_collected"); }
Value InLevelDataProvider::ObjectivesCollected() const { return LastLevelData("objectives_collected"); }
Value InLevelDataProvider::BreakersUsed() const { return LastLevelData("breakers_used"); }

// --- Level definition ---

static const LevelDefinition *Definition() {
    const ServiceRef<ILevelDataPayload> payload;
    // Null if there is no payload service or it has no definition. The methods below check for
    // that before they read from it.
    return payload ? payload->GetLevelDefinition() : nullptr;
}

std::string InLevelDataProvider::LevelVersion() const {
    const LevelDefinition *const level = Definition();
    return level ? level->Name() : "";
}
// The hash is reported as text, so that a missing definition can be answered with a fallback
// instead of a number that looks like a hash.
std::string InLevelDataProvider::LevelHash() const {
    const LevelDefinition *const level = Definition();
    return level ? ToText(level->levelHash) : "";
}
// A level without tags is treated like a missing level: both give an empty optional and not an
// empty list.
std::optional<std::vector<std::string>> InLevelDataProvider::LevelTypeTags() const {
    const LevelDefinition *const level = Definition();
    if (!level || level->levelTypeTags.empty())
        return {};
    return level->levelTypeTags;
}
// Tells three cases apart. "OFF" needs a simulator whose configuration has the system switched
// off. Without a simulator, or with one that has no colour info, the answer is "INVALID".
// Otherwise it is the colour info as text.
std::string InLevelDataProvider::RCWInfo() const {
    const MatchGame::Simulator *const simulator = LoadedLevel::Simulator();
    if (simulator && !simulator->Configuration().useRuntimeColorSystem)
        return "OFF";
    const MatchGame::RuntimeColorInfo *const colours = simulator ? simulator->GetRuntimeColorInfo() : nullptr;
    return colours ? colours->ToString() : "INVALID";
}

}
