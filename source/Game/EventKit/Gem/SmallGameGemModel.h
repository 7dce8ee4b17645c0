#pragma once

#include "Game/EventKit/Gem/AbstractGemModel.h"
#include "Game/EventKit/Gem/OwedPrizes.h"
#include "Game/EventKit/ISmallGame.h"

#include "Engine/LiveEvents/EventLayers.h"

namespace Tarrowby {

class IProgressCoordinatorComponent;

// The base of small games that are user events: won levels bring pots, balls or tickets, which the player spends in the
// event's popup, also for a while after its time. They need a SmallGameBadge, a ScriptableStartGemModelValidator among
// their components, and "ManualRewarded" in lists/gemModels, or they are closed before the last prize is paid.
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

    // --- For its badge ---

    // The badge has something new to show.
    Signal<SmallGameGemModel> UpdateBadge;
    // What the player has to play with.
    virtual int32_t PlayCurrency() const = 0;
    // What the last levels have brought, until the badge has flown it in.
    int32_t GetLastProgress(bool clear);
    // Prizes that wait for him.
    virtual int32_t RewardPipCount() const { return 1; }
    // The badge has counted down to 0.
    virtual void OnTimerComplete();

    // Until the player has opened it, or played a level.
    bool InStartState() const { return GetStateData<bool>(IN_START_STATE, true); }
    void SetInStartState(bool value) { SetStateData(IN_START_STATE, value); }
    virtual void StartPopupShown();
    // Levels end the start, but not this: only who has opened it knows of it.
    bool IsInvitationDue() const;
    bool StartSliderShown() const { return GetStateData<bool>(START_SLIDER_SHOWN, false); }
    void SetStartSliderShown(bool value) { SetStateData(START_SLIDER_SHOWN, value); }

    static void Describe(TypeDescription<SmallGameGemModel> type);

protected:
    // For who comes back when the time is over: he can play on, or has won something.
    virtual bool HasSomethingLeft() const = 0;

    void TellBadge() { UpdateBadge.Raise(); }
    void SetLastProgress(int32_t gain) { lastScoreDelta = std::max(0, gain); }
    // Hears what each level brings, in place of who was subscribed. What the player has may change meanwhile: he spends
    // it, and plays on other devices.
    void CountGains(IProgressCoordinatorComponent &coordinator, Delegate<void(int32_t gain)> onGain);

    // Guides for beginners outlast the event. They count as done while there is no player.
    static bool HasSeenGuide(const std::string &tutorial);
    static void MarkGuide(const std::string &tutorial, bool isSeen);

    // Closes the event and pays the prizes, once, whatever comes between. Then the badge and the list of events follow.
    // Refused, the event is as before; while one request is under way, another does nothing.
    void CloseAndPay(const std::vector<OwedPrize> &prizes, Delegate<void(bool isClosed)> onComplete = {});
    bool IsClosing() const { return completing; }

private:
    int32_t lastScoreDelta = 0;
    // As the coordinator told it last.
    int32_t lastTotal = 0;
    bool completing = false;
};

}
