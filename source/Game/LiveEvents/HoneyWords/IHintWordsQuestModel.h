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
    // "Word 2 of 5".
    virtual std::string CurrentWordNumberOfTotalWordCount() const = 0;
};

class IHintWordsQuestModel : public virtual Norvex::IEventModel,
                             public virtual Norvex::IPlayerFacingStateProvider,
                             public virtual IProgressEvent {
public:
    // Its content is on the device.
    virtual bool FeatureServiceReady() const { return true; }
    virtual bool IsTaskTerminated() const = 0;
    // Of the present word.
    virtual int64_t TaskTimeLeftMs() const { return 0; }
    virtual const IHintWordsLocalization *Localization() const { return nullptr; }
    // The guesses that the present attempt at the level would earn.
    virtual int32_t CurrentAttemptGuessAmount() const { return 0; }
    virtual bool OnlyProgressOnFirstWin() const = 0;
    virtual bool CanActivateBonus() const = 0;
    virtual bool BonusAvailable() const = 0;
    virtual bool BonusActivated() const = 0;
    virtual int64_t BonusTimeLeftSeconds() const { return 0; }
    virtual int64_t BonusDurationSeconds() const { return 0; }
    // A later one.
    virtual bool HasUpcomingBonus() const { return false; }
    virtual int64_t SecondsUntilUpcomingBonus() const { return 0; }
    virtual int64_t UpcomingBonusDurationSeconds() const { return 0; }
    virtual bool BonusAppliesToCurrentLevel(bool isDuringAttempt) const = 0;
    // The out-of-moves popup may tell of it.
    virtual bool BonusDBBannerEnabled() const = 0;
    virtual bool HasLastChance() const = 0;
};

}
