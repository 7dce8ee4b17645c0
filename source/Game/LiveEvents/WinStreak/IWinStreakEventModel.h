#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// An event in which wins in a row earn boosters, with all that its screens and rules ask for.
class IWinStreakEventModel : public virtual Norvex::IQuestModel {
public:
    virtual std::string StreakType() const = 0;
    // What a loss does to the streak, and how the boosters are chosen.
    virtual std::string LoseMode() const = 0;
    virtual std::string SelectMode() const = 0;
    virtual List Tiers() const = 0;
    virtual List SelectedBoosters() const = 0;

    virtual int32_t CurrentTier() const = 0;
    virtual void SetCurrentTier(int32_t value) = 0;
    virtual int32_t WinCount() const = 0;
    virtual void SetWinCount(int32_t value) = 0;
    virtual bool ReachedMaxTier() const = 0;
    virtual void SetReachedMaxTier(bool value) = 0;
    virtual int32_t MaxWinCount() const = 0;

    virtual std::vector<std::string> GetBoostersForTier(int32_t tier) const = 0;
    virtual int32_t GetRequiredWinsForTier(int32_t tier) const = 0;
    virtual void IncrementWinCount(int32_t count) = 0;
    virtual void ReduceWinCount() = 0;
    // Whether the level that the player has chosen counts for the streak.
    virtual bool CanApplyOnLevel() const = 0;
};

}
