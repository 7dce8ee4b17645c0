#pragma once

#include "Game/EventKit/IEventTraits.h"

#include "Engine/LiveEvents/Pvp/AbstractPVPModel.h"
#include "Engine/LiveEvents/Pvp/PVPEvents.h"
#include "Engine/Utilities/Priority.h"
#include "Foundation/Lenient.h"

namespace Tarrowby {

// The base of all events that are competitions. Its settings stand in the event's data; it remembers what the player
// has last seen of his score and place.
class BasePVPModel : public Norvex::AbstractPVPModel,
                     public virtual IProgressEvent,
                     public IFeaturedEvent,
                     public Norvex::IPriority,
                     public virtual Norvex::IHasConfigData {
public:
    static constexpr std::string_view IS_FEATURED = "isFeatured";
    static constexpr std::string_view PRIORITY = "priority";
    static constexpr std::string_view WELCOME_SCREEN_PRIORITY = "welcomeScreenPriority";
    static constexpr std::string_view MAP_BADGE_PRIORITY = "mapBadgePriority";
    static constexpr std::string_view POPUP_PRIORITY = "popupPriority";
    // The least score that earns the final reward.
    static constexpr std::string_view REWARD_ELIGIBLE_AMOUNT = "rewardEligibleAmount";
    // Whether the rewards are shown beforehand.
    static constexpr std::string_view PVP_PREVIEW_REWARD_ENABLED = "pvpPreviewRewardEnabled";

    void Initialize(const std::string &id, Norvex::IPVPController &pvpController,
                    Norvex::PVPModelManager &pvpModelManager) override;

    Dictionary ConfigTree() const override;
    // Returns defaultValue if the value is missing or doesn't convert.
    template <typename T>
    T ConfigData(std::string_view dataName, const std::type_identity_t<T> &defaultValue) const {
        return Lenient<T>(ConfigTree(), dataName).value_or(defaultValue);
    }

    FeaturedEventType IsFeatured() const override { return FeaturedEventType(ConfigData<int32_t>(IS_FEATURED, 0)); }
    // The other priorities equal this one unless the data says otherwise.
    int32_t Priority() const override { return ConfigData<int32_t>(PRIORITY, 0); }
    int32_t MapBadgePriority() const override { return ConfigData<int32_t>(MAP_BADGE_PRIORITY, Priority()); }
    int32_t WelcomeScreenPriority() const override { return ConfigData<int32_t>(WELCOME_SCREEN_PRIORITY, Priority()); }
    int32_t PopupPriority() const override { return ConfigData<int32_t>(POPUP_PRIORITY, Priority()); }
    virtual int32_t RewardEligibleAmount() const { return ConfigData<int32_t>(REWARD_ELIGIBLE_AMOUNT, 0); }
    bool PvpPreviewRewardEnabled() const { return ConfigData<bool>(PVP_PREVIEW_REWARD_ENABLED, false); }

    // In milliseconds, never negative.
    int64_t TimeLeft() const override;

    // The player's score.
    int32_t LocalPlayerProgress() const;
    // The player's place counted from below: the last one has 1, the leader as many as there are players.
    virtual int32_t EventProgress() const;
    virtual int32_t EventProgressTotal() const;
    // The EventProgress at which the player's tier begins, in events that divide the ranking into tiers.
    virtual int32_t PrevTierEventProgressTotal() const { return 0; }
    int32_t TierEventProgressTotal() const { return EventProgressTotal() - PrevTierEventProgressTotal(); }
    int32_t TierEventProgress() const { return EventProgress() - PrevTierEventProgressTotal(); }
    int32_t LastTierEventProgress() const { return lastEventProgress - PrevTierEventProgressTotal(); }

    // The player's score as he has last seen it. LastEventProgress is his place at that time.
    int32_t LastLocalPlayerProgress() const { return lastLocalPlayerProgress; }
    virtual int32_t LastEventProgress() const { return lastEventProgress; }
    void SetLastEventProgress(int32_t value) { lastEventProgress = value; }
    bool HasProgressed() const override { return lastLocalPlayerProgress < LocalPlayerProgress(); }
    bool MilestoneReached() const override { return HasProgressed(); }
    void RefreshLastProgress() override;
    virtual void RefreshLastLocalPlayerProgress() { lastLocalPlayerProgress = LocalPlayerProgress(); }
    virtual void RefreshLastEventProgress() { lastEventProgress = EventProgress(); }
    bool CanMakeProgressOnLevelWin() const override { return IsActive(); }
    bool WillLoseProgressOnLoss() const override { return CanMakeProgressOnLevelWin(); }
    // Levels that the player has played since the competition began for him.
    virtual int32_t RoundsSinceStart() const = 0;

    // A player whose score is too low gets nothing, and isn't shown the competition's end.
    void GrantFinalReward(const Norvex::FinalReward *finalReward, bool ackReward, bool testing) override;

    static void Describe(TypeDescription<BasePVPModel> type);

protected:
    // Subclasses call the InitializeServices of their base class, too.
    void InitializeServices() override { AddEventListeners(); }
    virtual void AddEventListeners();
    // Called when the model is removed.
    virtual void RemoveEventListeners() {}

private:
    void OnPVPModelRemoved(Norvex::PVPModelRemoved &event);

    int32_t lastLocalPlayerProgress = 0;
    int32_t lastEventProgress = 0;
};

}
