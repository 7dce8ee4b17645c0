#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

// Entries of tables that turn a statistic of the player into a change of the difficulty. Game/Tuning/ModifierChoice.h
// tells which entry counts. GetDetails is for the tools.
namespace Tarrowby {

struct FractionalMoveModifier : Norvex::IFromObject {
    // For the number of moves, a fraction: 0.2 means a fifth more. For colours, whole percentage points: 20 turns a
    // changeRatio of 30 into 50, and 0.2 does nothing.
    float change = 0;

    void FromObject(const Value &value) override { FromDict(Norvex::ConfigReader(value)); }
    void FromDict(const Norvex::ConfigReader &reader) { ReadThreshold(reader.Read("change", change)); }

protected:
    virtual void ReadThreshold(const Norvex::ConfigReader &reader) {}
};

// A change for players whose win streak has reached the tier winsAtCap.
struct WinstreakMoveChange final : FractionalMoveModifier {
    int32_t winsAtCap = 0;
    std::string GetDetails() const;
    void ReadThreshold(const Norvex::ConfigReader &reader) override { reader.Read("winsAtCap", winsAtCap); }
};

// Chosen by the player's average number of wins a day.
struct AverageWinsModifier final : FractionalMoveModifier {
    int32_t wins = 0;
    std::string GetDetails() const;
    void ReadThreshold(const Norvex::ConfigReader &reader) override { reader.Read("wins", wins); }
};

struct ConsecutiveWinsModifier final : FractionalMoveModifier {
    int32_t wins = 0;
    std::string GetDetails() const;
    void ReadThreshold(const Norvex::ConfigReader &reader) override { reader.Read("wins", wins); }
};

struct ConsecutiveLossesModifier final : FractionalMoveModifier {
    int32_t losses = 0;
    std::string GetDetails() const;
    void ReadThreshold(const Norvex::ConfigReader &reader) override { reader.Read("losses", losses); }
};

// Gives more or fewer moves to a player who is back after a long break, up to daysDuration days after his return.
struct LapsedModifier final : FractionalMoveModifier {
    int32_t daysDuration = 0;
    std::string GetDetails() const;
    void ReadThreshold(const Norvex::ConfigReader &reader) override { reader.Read("daysDuration", daysDuration); }
};

// Chosen by the hours since the newest episode has opened.
struct NewContentModifier final : FractionalMoveModifier {
    int32_t newerThanHours = 0;
    std::string GetDetails() const;
    void ReadThreshold(const Norvex::ConfigReader &reader) override { reader.Read("newerThanHours", newerThanHours); }
};

// Chosen in the first rounds after a break from the game.
struct NewSessionModifier final : FractionalMoveModifier {
    int32_t roundsDuration = 0;
    std::string GetDetails() const;
    void ReadThreshold(const Norvex::ConfigReader &reader) override { reader.Read("roundsDuration", roundsDuration); }
};

// Chosen by the rounds since the last purchase, and by its price in dollars.
struct PurchasesModifier final : FractionalMoveModifier {
    int32_t roundsDuration = 0;
    float minPrice = 0;
    std::string GetDetails() const;
    void ReadThreshold(const Norvex::ConfigReader &reader) override {
        reader.Read("roundsDuration", roundsDuration).Read("minPrice", minPrice);
    }
};

// The modifiers that can be set for the number of moves as well as for the colour weights.
struct StatisticModifiers {
    // The number of days over which the average of the wins is taken.
    int32_t avgWinsEvalDays = 0;
    std::vector<AverageWinsModifier> avgWinsModifier;
    std::vector<ConsecutiveWinsModifier> consecutiveWinsModifier;
    // newSessionModifier is used if the last two sessions began more than this many hours apart.
    int32_t newSessionCooldownHours = 0;
    std::vector<NewSessionModifier> newSessionModifier;
    std::vector<PurchasesModifier> purchasesModifier;
};

}
