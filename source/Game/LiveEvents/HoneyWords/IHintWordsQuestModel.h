#pragma once

#include "Game/EventKit/IEventTraits.h"

#include "Engine/LiveEvents/EventLayers.h"

namespace Tarrowby {

// The event's texts, in the player's language.
class IHintWordsLocalization {
public:
    virtual ~IHintWordsLocalization() = default;
    virtual std::string HintWordsTitle() const = 0;
    virtual std::string WelcomeScreenDescription() const = 0;
    // A text such as "Word 2 of 5".
    virtual std::string CurrentWordNumberOfTotalWordCount() const = 0;
};

class IHintWordsQuestModel : public virtual Norvex::IEventModel,
                             public virtual Norvex::IPlayerFacingStateProvider,
                             public virtual IProgressEvent {
public:
    // True once the event's content is on the device.
    virtual bool FeatureServiceReady() const { return true; }
    virtual bool IsTaskTerminated() const = 0;
    // The time left for the day's words.
    virtual int64_t TaskTimeLeftMs() const { return 0; }
    virtual const IHintWordsLocalization *Localization() const { return nullptr; }
    // The guesses that the current attempt at the level would earn.
    virtual int32_t CurrentAttemptGuessAmount() const { return 0; }
    virtual bool OnlyProgressOnFirstWin() const = 0;
    virtual bool CanActivateBonus() const = 0;
    virtual bool BonusAvailable() const = 0;
    virtual bool BonusActivated() const = 0;
    virtual int64_t BonusTimeLeftSeconds() const { return 0; }
    virtual int64_t BonusDurationSeconds() const { return 0; }
    virtual bool HasUpcomingBonus() const { return false; }
    virtual int64_t SecondsUntilUpcomingBonus() const { return 0; }
    virtual int64_t UpcomingBonusDurationSeconds() const { return 0; }
    virtual bool BonusAppliesToCurrentLevel(bool isDuringAttempt) const = 0;
    // Whether the out-of-moves popup may show the bonus.
    virtual bool BonusDBBannerEnabled() const = 0;
    virtual bool HasLastChance() const = 0;
};

}
