#pragma once

#include "Game/Events/LevelFlowEvents.h"

#include <string>

// What the game's flow tells analytics.
namespace Tarrowby {

// The launch is over.
struct AppInitEndEvent : FlowEvent<AppInitEndEvent> {};

// A quest has been completed.
struct GameAchievementEvent : FlowEvent<GameAchievementEvent>, Tells<GameAchievementEvent, Norvex::IAchievementId> {
    std::string AchievementId;
};

struct RoundEndEvent : FlowEvent<RoundEndEvent> {
    LevelEndType ResultType = LevelEndType::Lose;
};

// Sent after every move, with the fields of the end of a round.
struct RoundMovesEvent : FlowEvent<RoundMovesEvent, RoundEndEvent> {};

// The item is the level that is open now.
struct LevelUpEvent : FlowEvent<LevelUpEvent>, Tells<LevelUpEvent, Norvex::IItemIDEvent> {
    std::string ItemID;
};
// The item is the island that is open now.
struct UnlockEvent : FlowEvent<UnlockEvent>, Tells<UnlockEvent, Norvex::IItemIDEvent> {
    std::string ItemID;
};

// The player has seen something that he can buy for money.
struct PurchasableUiSeenEvent : FlowEvent<PurchasableUiSeenEvent> {};

// Progress of an achievement has been reported to the phone's service for games.
struct CrossPlayAchievementEvent : FlowEvent<CrossPlayAchievementEvent> {
    std::string AchievementID;
    double Score = 0;
};
struct CrossPlayLoginAttemptEvent : FlowEvent<CrossPlayLoginAttemptEvent> {
    bool LoginResult = false;
};

// Every experiment on this device is to say which group the player is in.
struct ExperimentCohortSendTrackingEvent : FlowEvent<ExperimentCohortSendTrackingEvent> {};

}
