#pragma once

#include "Game/EventKit/Gem/AbstractGemModel.h"
#include "Game/EventKit/Gem/OwedPrizes.h"
#include "Game/EventKit/ISmallGame.h"

#include "Engine/LiveEvents/EventLayers.h"

namespace Tarrowby {

class IProgressCoordinatorComponent;

// The base of small games that are user events: won levels bring pots, balls or tickets, which the player spends in the
// event's popup, also for a while after the event's end. Each needs a SmallGameBadge and, among its components, a
// ScriptableStartGemModelValidator. In lists/gemModels it needs "ManualRewarded", or it is closed before the last prize
// is paid.
class SmallGameGemModel : public AbstractGemModel,
                          public ISmallGame,
                          public virtual Norvex::IPlayerFacingStateProvider,
                          public virtual Norvex::ILowTimeProvider {
public:
    static constexpr std::string_view IN_START_STATE = "inStartState";
    static constexpr std::string_view START_POPUP_SEEN = "startPopupSeen";
    static constexpr std::string_view START_SLIDER_SHOWN = "startSliderShown";

    bool IsActive() const override;
    FeaturedEventType IsFeatured() const override { return FeaturedEventType::Badge; }
    bool IsOnLowTime() const override { return ILowTimeProvider::IsOnLowTime(TimeLeft(), Duration()); }
    bool HasTimeLeft() const { return TimeLeft() > 0; }

    // --- For the badge ---

    // Raised when the badge has something new to show.
    Signal<SmallGameGemModel> UpdateBadge;
    // How many pots, balls or tickets the player can spend.
    virtual int32_t PlayCurrency() const = 0;
    // What the last levels have brought, as far as the badge hasn't shown it yet. With "clear", it counts as shown from
    // then on.
    int32_t GetLastProgress(bool clear);
    // How many prizes wait for the player.
    virtual int32_t RewardPipCount() const { return 1; }
    // Called when the badge has counted down to 0.
    virtual void OnTimerComplete();

    // True until the player has opened the game, or played a level.
    bool InStartState() const { return GetStateData<bool>(IN_START_STATE, true); }
    void SetInStartState(bool value) { SetStateData(IN_START_STATE, value); }
    virtual void StartPopupShown();
    // Whether the event is running and the player hasn't opened its popup yet, even if he has already played levels.
    bool IsInvitationDue() const;
    bool StartSliderShown() const { return GetStateData<bool>(START_SLIDER_SHOWN, false); }
    void SetStartSliderShown(bool value) { SetStateData(START_SLIDER_SHOWN, value); }

    static void Describe(TypeDescription<SmallGameGemModel> type);

protected:
    // Whether a player who comes back when the time is over can play on, or has won something.
    virtual bool HasSomethingLeft() const = 0;

    void TellBadge() { UpdateBadge.Raise(); }
    void SetLastProgress(int32_t gain) { lastScoreDelta = std::max(0, gain); }
    // Calls onGain with the player's gain in each level, in place of an earlier subscriber. The coordinator's total
    // wouldn't do: it ignores what the player spends, and what he gains on other devices.
    void CountGains(IProgressCoordinatorComponent &coordinator, Delegate<void(int32_t gain)> onGain);

    // Whether the player has seen a guide for beginners, in this event or an earlier one. True if there is no player.
    static bool HasSeenGuide(const std::string &tutorial);
    static void MarkGuide(const std::string &tutorial, bool isSeen);

    // Closes the event and pays the prizes, exactly once. Then the badge and the list of events are refreshed. If the
    // servers refuse, the event stays as it was. Until the answer comes, further calls do nothing.
    void CloseAndPay(const std::vector<OwedPrize> &prizes, Delegate<void(bool isClosed)> onComplete = {});
    bool IsClosing() const { return completing; }

private:
    int32_t lastScoreDelta = 0;
    // The total that the coordinator reported last. The difference to its next one is the player's gain.
    int32_t lastTotal = 0;
    bool completing = false;
};

}
