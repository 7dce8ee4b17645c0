#pragma once

#include "Game/Adverts/NullVideoAdService.h"
#include "Game/GameFixture.h"
#include "Game/Player/Inventory.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Foundation/Json.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Text/Label.h"

#include <set>

namespace Tarrowby {

// Plays adverts at the placements that a test names, until the test calls End.
struct ScriptedAds final : NullVideoAdService, IOOMPlacementHandler {
    void SetPlacement(std::string_view name, bool) override { placement = name; }
    bool IsUserEligible() override { return true; }
    bool CanPlay() override { return available.contains(placement); }
    void Play(Delegate<void(bool)> callback) override {
        played.push_back(placement);
        onEnd = std::move(callback);
    }
    void End(bool success) { std::exchange(onEnd, {})(success); }
    IPlacementHandler *GetHandler(std::string_view) override { return this; }

    Norvex::RewardModel Reward() const override { return {"DbPlusXMovesBooster", 3}; }
    Norvex::RewardModels AvailableRewards() const override { return {{"Coins", 10}, Reward()}; }
    Norvex::RewardModels EarnedRewards() const override { return earned; }
    Norvex::RewardModels TakeRewards() override { return std::exchange(earned, {}); }
    Dictionary PropertiesData() const override { return nullptr; }
    bool RewardsGrantedOnAdWatchFail() const override { return false; }
    void SetVideoAdForAttemptSeen(bool value) override { wasSeen = value; }

    std::set<std::string> available;
    std::vector<std::string> played;
    bool wasSeen = false;
    Norvex::RewardModels earned;
    std::string placement;
    Delegate<void(bool)> onEnd;
};

// The game with adverts, for popups that sell something.
class OffersTest : public GameTest {
protected:
    template <typename Service, typename Fake>
    static Fake &Provide() {
        const auto fake = std::make_shared<Fake>();
        Norvex::Services::Container().BindInstance<Service>(fake);
        return *fake;
    }
    template <typename Root>
    static void Configure(std::string_view json) {
        Norvex::Services::Config()->Get<Root>()->FromObject(Json::Parse(json));
    }
    ICurrency &Stock(std::string_view key) { return *Player().GetComponent<Inventory>()->GetCurrency(key); }

    // Shows a popup outside the game's flow, and waits until it has come in.
    void Open(const std::shared_ptr<Norvex::PopupConfig> &config, int frames = 30) {
        ASSERT_TRUE(Norvex::Services::Popup()->DisplayImmediate(config));
        popup = Await(CanvasViewType::Id(config->type));
        Step(frames);
    }
    void Open(int32_t type, int frames = 30) {
        const auto config = std::make_shared<Norvex::PopupConfig>();
        config->type = type;
        Open(config, frames);
    }
    // The first visible object of this name on the popup, or null.
    Transform *Shown(std::string_view name) const {
        for (Transform *part : popup->GetComponentsInChildren<Transform>()) {
            if (part->Name() == name)
                return part;
        }
        return nullptr;
    }
    std::string TextOf(std::string_view name) const {
        return Require(Shown(name), name).GetComponentInChildren<Label>()->Text();
    }
    // Presses the button, even if something covers it.
    void Click(std::string_view name, int frames = 20) {
        Require(Shown(name), name).GetComponent<Button>()->Click();
        Step(frames);
    }
    // Whether this trigger of the game's flow is set. Resets the trigger.
    bool FlowWasTold(std::string_view trigger) {
        const bool was = std::ranges::count(Flow().StateAnimator().PendingTriggers(), trigger) > 0;
        Flow().StateAnimator().ResetTrigger(trigger);
        return was;
    }

    ScriptedAds &ads = Provide<IVideoAdService, ScriptedAds>();
    Ref<Norvex::AbstractPopup> popup;
};

}
