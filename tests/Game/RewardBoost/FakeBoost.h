/*
 * Implements the boost manager's interface for tests in which no boost runs: queries answer false
 * or null, and the other calls do nothing. It keeps no state, so the order of calls does not
 * matter.
 */
#pragma once

#include "Game/RewardBoost/BoostAReward.h"
#include "Game/RewardBoost/IBoostARewardManager.h"

namespace Tarrowby {

// A manager without an active boost.
struct FakeBoost : IBoostARewardManager {
    std::shared_ptr<Norvex::ITimeboxEventModel> TimeboxState() const override { return nullptr; }
    bool CanShowFTUE() const override { return false; }
    bool DontShowFtueReminder() const override { return false; }
    bool IsActive() const override { return false; }
    // Null, as from the real manager when no boost is running.
    std::unique_ptr<BoostARewardCommand> ApplyBoostReward(const std::string &) override { return nullptr; }
    // Registered parts are not kept, so GetComponent and GetBoosterButton answer null even for a
    // name that was just registered.
    void RegisterComponent(const std::string &, BoostARewardBinder &) override {}
    void UnregisterComponent(const std::string &, BoostARewardBinder &) override {}
    void RegisterBooster(const std::string &, Hostside::Component &) override {}
    void UnregisterBooster(const std::string &, Hostside::Component &) override {}
    BoostARewardBinder *GetComponent(const std::string &) const override { return nullptr; }
    Hostside::Component *GetBoosterButton(const std::string &) const override { return nullptr; }
    bool CanShowTutorial() override { return false; }
    void SetState() override {}
    void ResetStoredData() override {}
};

}
