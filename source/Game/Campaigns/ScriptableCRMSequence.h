#pragma once

#include "Game/Campaigns/ICRMSequence.h"
#include "Game/UI/Sequences/SequencedPopup.h"

#include "Engine/Services/Bootable.h"

namespace Tarrowby {

// Decides whether a trigger applies. Subclasses have one check for the first entry to the map after a start, and one
// for all other cases.
class BaseCRMValidator : public Norvex::ContextualAssetValidator {
public:
    bool IsDataValid(const Norvex::IContext *const &context) override;

    static void Describe(TypeDescription<BaseCRMValidator> type);

protected:
    virtual bool IsValidOnFirstRun() = 0;
    virtual bool IsValidOtherwise(const Norvex::IContext *context) = 0;
};

// A trigger at which campaigns may show the player something, if the validator allows it.
class ScriptableCRMSequencedPopup : public DataAsset {
public:
    const std::string &Trigger() const { return trigger; }
    virtual bool IsValid(const Norvex::IContext *context) { return !validator || validator->IsDataValid(context); }
    // Lets the campaigns show what they have for the trigger, but doesn't wait for the outcome.
    virtual void Show();

    static void Describe(TypeDescription<ScriptableCRMSequencedPopup> type);

private:
    std::string trigger;
    Ref<BaseCRMValidator> validator;
};

// Goes through triggers at which campaigns may show a popup. While a popup with a reward, a message or a sale is open,
// the next trigger waits. If the sequence is started again before its end, as on a return to the map, the earlier
// callback is never called.
class ScriptableCRMSequence : public DataAsset, public ICRMSequence, public Norvex::IInitializable {
public:
    void Execute(Action whenComplete = {}, SequenceContext newContext = nullptr) override;
    bool HasMadeOffer() const override { return hasMadeOffer; }
    void Initialize() override { currentIndex = 0; }

    static void Describe(TypeDescription<ScriptableCRMSequence> type);

protected:
    virtual void Complete();

private:
    bool IsDue(ScriptableCRMSequencedPopup &popup) const;
    void CheckNext();
    void OnTriggerChecked();
    // Returns a callback that runs the step unless the sequence has been started again.
    Action InThisRun(void (ScriptableCRMSequence::*step)());

    std::vector<Ref<ScriptableCRMSequencedPopup>> popups;
    // Whether it ends as soon as the player has been offered something.
    bool atMostOneOffer = false;

    SequenceContext context;
    Action onComplete;
    size_t currentIndex = 0;
    int32_t run = 0;
    bool hasMadeOffer = false;
};

}
