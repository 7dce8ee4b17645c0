#pragma once

#include "Game/EventKit/EventLookup.h"
#include "Game/EventKit/IEventTraits.h"
#include "Game/UI/Validators/ValidatorBases.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/LiveEvents/EventLayers.h"
#include "Engine/LiveEvents/ModelKind.h"

namespace Tarrowby {

// This file has validators that check live events, and base classes for more. Those for a single event lie in its
// directory. A validator fails if something is missing: a manager, a model, or the class that a setting names.

std::vector<Norvex::IEventModel *> FindEventsOfType(const Norvex::ModelKind &kind);
// Whether the feature's content is on the device; false for an unknown feature. Starts no download.
bool IsFeatureReady(const Type *featureType);

// The base of validators that check one event, which their caller passes in. A badge, for instance, passes its own
// event.
using AbstractEventModelValidator = AbstractModelValidator<Norvex::IEventModel>;

// Passes if one of the events of the class "eventTypeName" is valid by the subclass's rule.
class ScriptableValidatedEventValidator : public Norvex::AssetValidator {
public:
    bool IsValid() override { return ValidatedEventModel() != nullptr; }
    // The first valid event, or null.
    Norvex::IEventModel *ValidatedEventModel();

    static void Describe(TypeDescription<ScriptableValidatedEventValidator> type);

protected:
    virtual bool IsModelValid(Norvex::IEventModel &model) = 0;

private:
    Norvex::ModelKind eventTypeName;
};

// Passes if an event wants its popup to open by itself, since it has just begun or ended.
class AutoPopEventPopupValidator : public ScriptableValidatedEventValidator {
public:
    enum class AutoPopOn : int32_t { Activation, Deactivation };

    // Whether the event's popup must open by itself now, as its IStandardizedEventLayer says. False if it has none.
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

// Valid once after each level or long break, if an event of the class "eventTypeName" is active.
class SequencedEventPopupValidator : public MapSequencedPopupValidator {
public:
    bool IsDataValid(const Norvex::IContext *const &context) override;

    static void Describe(TypeDescription<SequencedEventPopupValidator> type);

protected:
    void Initialize() override;
    // The events of the class "eventTypeName"; none before the app is initialised.
    std::vector<Norvex::IEventModel *> GetEvents() const;
    // The first event that passes the rule, or null.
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

// Like its base class, but passes only once until the app ends.
class RunOnceSequencedEventValidator : public SequencedEventPopupValidator {
public:
    bool IsDataValid(const Norvex::IContext *const &context) override;

    static void Describe(TypeDescription<RunOnceSequencedEventValidator> type);

private:
    bool alreadyRun = false;
};

// Passes if the event of the class "eventTypeName" is active and hasn't shown its introduction yet, and marks that as
// shown. Of several such events, only the first is asked.
class RunOncePerEventValidator : public Norvex::AssetValidator {
public:
    bool IsValid() override;

    static void Describe(TypeDescription<RunOncePerEventValidator> type);

private:
    Norvex::ModelKind eventTypeName;
};

// --- Kinds of validators for RULE_VALIDATOR. The rule's parameter is the interface that it needs of the model. ---

// Asks Self::Holds about the model that the caller passes in. If Holds takes no parameter, the model is ignored.
template <typename Self>
using EventModelRule = DataRule<Self, AbstractEventModelValidator, Norvex::IEventModel>;

// Passes if Self::Holds is true for any event of the class that "eventTypeName" names.
template <typename Self>
struct ValidatedEventRule : ScriptableValidatedEventValidator {
    using RuleBase = ScriptableValidatedEventValidator;
    bool IsModelValid(Norvex::IEventModel &model) override { return AskRule(&Self::Holds, &model); }
};

// Passes if Self::Holds is true for any event of the class that "eventTypeName" names. Unlike its base class, it can
// pass several times in a row.
template <typename Self>
struct EventListRule : SequencedEventPopupValidator {
    using RuleBase = SequencedEventPopupValidator;
    bool IsDataValid(const Norvex::IContext *const &) override { return FindInEvents(&Self::Holds) != nullptr; }
};

}
