#pragma once

#include "Game/Events/LevelFlowEvents.h"

#include <string>

// What the game's flow tells analytics.
namespace Tarrowby {

struct AppInitEndEvent : FlowEvent<AppInitEndEvent> {};

// A quest has been completed.
struct GameAchievementEvent : FlowEvent<GameAchievementEvent>, Tells<GameAchievementEvent, Norvex::IAchievementId> {
    std::string AchievementId;
};

struct RoundEndEvent : FlowEvent<RoundEndEvent> {
    LevelEndType ResultType = LevelEndType::Lose;
};

// Sent after every move, with the same fields as the event for the end of a round.
struct RoundMovesEvent : FlowEvent<RoundMovesEvent, RoundEndEvent> {};

// The player has unlocked a new level. ItemID is its number.
struct LevelUpEvent : FlowEvent<LevelUpEvent>, Tells<LevelUpEvent, Norvex::IItemIDEvent> {
    std::string ItemID;
};
// The player has opened another island, which ItemID names.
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

// Asks every experiment on this device to report the player's group to analytics.
struct ExperimentCohortSendTrackingEvent : FlowEvent<ExperimentCohortSendTrackingEvent> {};

}
