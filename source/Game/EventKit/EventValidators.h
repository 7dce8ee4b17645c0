#pragma once

#include "Game/EventKit/EventLookup.h"
#include "Game/EventKit/IEventTraits.h"
#include "Game/UI/Validators/ValidatorBases.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/LiveEvents/EventLayers.h"
#include "Engine/LiveEvents/ModelKind.h"

namespace Tarrowby {

// The bases of validators that ask live events. Those of one family lie in its directory. Whatever is missing makes a
// validator fail: a manager, a model, or the class that a setting names.

std::vector<Norvex::IEventModel *> FindEventsOfType(const Norvex::ModelKind &kind);
// Without starting a download. One that the game doesn't know is not ready.
bool IsFeatureReady(const Type *featureType);

// Judges the model that its caller holds, such as that of a badge.
using AbstractEventModelValidator = AbstractModelValidator<Norvex::IEventModel>;

// Looks for an event of the class "eventTypeName" that passes.
class ScriptableValidatedEventValidator : public Norvex::AssetValidator {
public:
    bool IsValid() override { return ValidatedEventModel() != nullptr; }
    // The first one, or none.
    Norvex::IEventModel *ValidatedEventModel();

    static void Describe(TypeDescription<ScriptableValidatedEventValidator> type);

protected:
    virtual bool IsModelValid(Norvex::IEventModel &model) = 0;

private:
    Norvex::ModelKind eventTypeName;
};

// The event wants its popup to come by itself, now that it has begun or ended.
class AutoPopEventPopupValidator : public ScriptableValidatedEventValidator {
public:
    enum class AutoPopOn : int32_t { Activation, Deactivation };

    // False for an event without a standardized layer.
    static bool MustPop(Norvex::IEventModel &model, AutoPopOn on);

    static void Describe(TypeDescription<AutoPopEventPopupValidator> type);

protected:
    bool IsModelValid(Norvex::IEventModel &model) override { return MustPop(model, autoPopOn); }

private:
    AutoPopOn autoPopOn = AutoPopOn::Activation;
};

class OptInReminderSequencedPopupValidator : public ScriptableValidatedEventValidator {
public:
    static void Describe(TypeDescription<OptInReminderSequencedPopupValidator> type);

protected:
    bool IsModelValid(Norvex::IEventModel &model) override;
};

class OptInReminderIsEventStartedSequencedPopupValidator : public OptInReminderSequencedPopupValidator {
public:
    static void Describe(TypeDescription<OptInReminderIsEventStartedSequencedPopupValidator> type);

protected:
    bool IsModelValid(Norvex::IEventModel &model) override;

private:
    bool isEventStarted = false;
};

// Holds once for each return to the map, while an event of the class "eventTypeName" is active.
class SequencedEventPopupValidator : public MapSequencedPopupValidator {
public:
    bool IsDataValid(const Norvex::IContext *const &context) override;

    static void Describe(TypeDescription<SequencedEventPopupValidator> type);

protected:
    void Initialize() override;
    // None before the app is initialised.
    std::vector<Norvex::IEventModel *> GetEvents() const;
    // The first of them that passes the rule, or none.
    template <typename Model>
    Model *FindInEvents(bool (*rule)(Model &)) const {
        for (Norvex::IEventModel *model : GetEvents()) {
            if (AskRule(rule, model))
                return dynamic_cast<Model *>(model);
        }
        return nullptr;
    }

private:
    Norvex::ModelKind eventTypeName;
    bool isInitialized = false;
};

// The same, once until the app ends.
class RunOnceSequencedEventValidator : public SequencedEventPopupValidator {
public:
    bool IsDataValid(const Norvex::IContext *const &context) override;

    static void Describe(TypeDescription<RunOnceSequencedEventValidator> type);

private:
    bool alreadyRun = false;
};

// The first event of the class "eventTypeName" has not explained itself yet, and counts as having done so from now on.
class RunOncePerEventValidator : public Norvex::AssetValidator {
public:
    bool IsValid() override;

    static void Describe(TypeDescription<RunOncePerEventValidator> type);

private:
    Norvex::ModelKind eventTypeName;
};

// --- Kinds for RULE_VALIDATOR. The rule takes a model, by the interface that it needs. ---

// The model that the validator is asked about. A rule that takes nothing ignores it.
template <typename Self>
using EventModelRule = DataRule<Self, AbstractEventModelValidator, Norvex::IEventModel>;

// Each of the class "eventTypeName" until one passes, which is then the validated one.
template <typename Self>
struct ValidatedEventRule : ScriptableValidatedEventValidator {
    using RuleBase = ScriptableValidatedEventValidator;
    bool IsModelValid(Norvex::IEventModel &model) override { return AskRule(&Self::Holds, &model); }
};

// Each of the class "eventTypeName" until one passes, however often the map has asked.
template <typename Self>
struct EventListRule : SequencedEventPopupValidator {
    using RuleBase = SequencedEventPopupValidator;
    bool IsDataValid(const Norvex::IContext *const &) override { return FindInEvents(&Self::Holds) != nullptr; }
};

}
