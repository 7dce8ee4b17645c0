#pragma once

#include "Game/Store/IStoreContext.h"

namespace Tarrowby {

// One visit to the store. Data() holds what conditions may ask about; a value appears there when it is first read or
// written.
class StoreContext final : public IStoreContext {
public:
    const Dictionary &Data() const override { return data; }

    std::string Store() const override { return Text(STORE, {}); }
    void SetStore(const std::string &value) { data.Set(STORE, value); }
    std::string EntryPoint() const override { return Text(ENTRY_POINT_KEY, ""); }
    void SetEntryPoint(const std::string &value) override { data.Set(ENTRY_POINT_KEY, value); }
    std::string InsufficientFundsTargetName() const override { return insufficientFundsTargetName; }
    void SetInsufficientFundsTargetName(const std::string &value) override { insufficientFundsTargetName = value; }
    bool CancelStoreFlow() const override { return cancelStoreFlow; }
    void SetCancelStoreFlow(bool value) override { cancelStoreFlow = value; }
    std::string TargetSectionToShow() const override { return Text(TARGET_SECTION, ""); }
    void SetTargetSectionToShow(const std::string &value) override;
    Reward TargetReward() const override;
    void SetTargetReward(Reward value) override;
    bool TargetRewardBought() const override { return targetRewardBought; }
    void SetTargetRewardBought(bool value) override { targetRewardBought = value; }
    std::vector<Action> &ContextCompleteActions() override { return contextCompleteActions; }
    bool ShowMoreButton() const override { return showMoreButton; }
    void SetShowMoreButton(bool value) override { showMoreButton = value; }

    // Runs ContextCompleteActions().
    void OnComplete();
    // Clears everything for the next visit.
    void Reset();

private:
    static constexpr std::string_view STORE = "STORE";
    static constexpr std::string_view ENTRY_POINT_KEY = "ENTRY_POINT_KEY";
    static constexpr std::string_view TARGET_SECTION = "TARGET_SECTION";
    static constexpr std::string_view TARGET_REWARD = "TARGET_REWARD";

    // The value of the key in the data. If there is none yet, adds `missing` and returns that.
    const Value &GetOrAdd(std::string_view key, const Value &missing) const;
    std::string Text(std::string_view key, const Value &missing) const;

    Dictionary data;
    std::string insufficientFundsTargetName;
    bool cancelStoreFlow = false;
    bool targetRewardBought = false;
    bool showMoreButton = false;
    std::vector<Action> contextCompleteActions;
};

}
