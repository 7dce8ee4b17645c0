#pragma once

#include "Game/Campaigns/ICRMSequence.h"
#include "Game/UI/Sequences/SequencedPopup.h"

#include "Engine/Services/Bootable.h"

namespace Tarrowby {

// Whether a trigger applies. The first entry to the map after a start has a check of its own.
class BaseCRMValidator : public Norvex::ContextualAssetValidator {
public:
    bool IsDataValid(const Norvex::IContext *const &context) override;

    static void Describe(TypeDescription<BaseCRMValidator> type);

protected:
    virtual bool IsValidOnFirstRun() = 0;
    virtual bool IsValidOtherwise(const Norvex::IContext *context) = 0;
};

// A trigger at which the campaigns are asked, if the validator allows it.
class ScriptableCRMSequencedPopup : public DataAsset {
public:
    const std::string &Trigger() const { return trigger; }
    virtual bool IsValid(const Norvex::IContext *context) { return !validator || validator->IsDataValid(context); }
    // Asks the campaigns at its trigger, but doesn't wait for the outcome.
    virtual void Show();

    static void Describe(TypeDescription<ScriptableCRMSequencedPopup> type);

private:
    std::string trigger;
    Ref<BaseCRMValidator> validator;
};

// Asks the campaigns at one trigger after the other, and waits where that has brought a reward, a message or a sale. If
// the sequence is started again meanwhile, as when the player arrives at the map once more, the earlier callback is
// never called.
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
    // A step that does nothing if the sequence has been started again.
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
