#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

// The entries of the tables that turn one statistic of the player into a change of the difficulty. Which entry holds is
// told in Game/Tuning/ModifierChoice.h; GetDetails is for the tools.
namespace Tarrowby {

struct FractionalMoveModifier : Norvex::IFromObject {
    // For moves, 0.2 is a fifth more; to the colour ratio, only the whole part is added.
    float change = 0;

    void FromObject(const Value &value) override { FromDict(Norvex::ConfigReader(value)); }
    void FromDict(const Norvex::ConfigReader &reader) { ReadThreshold(reader.Read("change", change)); }

protected:
    virtual void ReadThreshold(const Norvex::ConfigReader &reader) {}
};

// Goes by the tier of the win streak.
struct WinstreakMoveChange final : FractionalMoveModifier {
    int32_t winsAtCap = 0;
    std::string GetDetails() const;
    void ReadThreshold(const Norvex::ConfigReader &reader) override { reader.Read("winsAtCap", winsAtCap); }
};

// Goes by the wins on an average day.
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

// Goes by the days since the player has come back.
struct LapsedModifier final : FractionalMoveModifier {
    int32_t daysDuration = 0;
    std::string GetDetails() const;
    void ReadThreshold(const Norvex::ConfigReader &reader) override { reader.Read("daysDuration", daysDuration); }
};

// Goes by the hours since the newest episode has opened.
struct NewContentModifier final : FractionalMoveModifier {
    int32_t newerThanHours = 0;
    std::string GetDetails() const;
    void ReadThreshold(const Norvex::ConfigReader &reader) override { reader.Read("newerThanHours", newerThanHours); }
};

// Goes by the rounds in a session that follows a break.
struct NewSessionModifier final : FractionalMoveModifier {
    int32_t roundsDuration = 0;
    std::string GetDetails() const;
    void ReadThreshold(const Norvex::ConfigReader &reader) override { reader.Read("roundsDuration", roundsDuration); }
};

// Goes by the rounds since the last purchase, and its dollars.
struct PurchasesModifier final : FractionalMoveModifier {
    int32_t roundsDuration = 0;
    float minPrice = 0;
    std::string GetDetails() const;
    void ReadThreshold(const Norvex::ConfigReader &reader) override {
        reader.Read("roundsDuration", roundsDuration).Read("minPrice", minPrice);
    }
};

// The tables that moves and colours both have.
struct StatisticModifiers {
    // Over how many days the average is taken.
    int32_t avgWinsEvalDays = 0;
    std::vector<AverageWinsModifier> avgWinsModifier;
    std::vector<ConsecutiveWinsModifier> consecutiveWinsModifier;
    // A break is longer than this, from the start of one session to that of the next.
    int32_t newSessionCooldownHours = 0;
    std::vector<NewSessionModifier> newSessionModifier;
    std::vector<PurchasesModifier> purchasesModifier;
};

}
