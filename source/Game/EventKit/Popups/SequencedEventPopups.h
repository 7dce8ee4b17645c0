#pragma once

#include "Game/EventKit/EventValidators.h"
#include "Game/EventKit/Popups/EventPopupConfig.h"
#include "Game/UI/Sequences/SequencedPopup.h"

namespace Tarrowby {

// An event's popup in a sequence of popups.
class EventCandidate : public SequencedPopup {
public:
    static void Describe(TypeDescription<EventCandidate> type);

protected:
    // Returns null without an event.
    std::shared_ptr<Norvex::PopupConfig> CreateConfigFor(const Norvex::IEventModel *event) const;

private:
    Ref<ScriptableEventPopupConfig<>> eventPopupConfig;
};

// Shows the popup of the event that the validator finds. The event's data may set the popup's priority, unless
// ignoresLimit is set.
class ValidatedEventPopupData : public EventCandidate {
public:
    // Takes only a ScriptableValidatedEventValidator. The popup is never shown without one.
    void SetValidator(Norvex::AssetValidator *given);

    int32_t Priority() const override;
    bool IsDataValid(const Norvex::IContext *context) override;
    std::shared_ptr<Norvex::PopupConfig> CreatePopupConfig(const SequenceContext &context) override;

    static void Describe(TypeDescription<ValidatedEventPopupData> type);

private:
    Norvex::IEventModel *ValidatedEventModel() const;

    Ref<ScriptableValidatedEventValidator> validator;
};

// The base of candidates that find their event by the name of its class.
class NamedEventPopupData : public EventCandidate {
public:
    // Takes the popup's priority from the active event's data, if that sets one and ignoresLimit is off. Called when
    // the app is initialised: events that begin later don't change the priority.
    void Init();

    std::shared_ptr<Norvex::PopupConfig> CreatePopupConfig(const SequenceContext &context) override;

    static void Describe(TypeDescription<NamedEventPopupData> type);

protected:
    // The event to show, or null.
    virtual Norvex::IEventModel *FindEvent() const = 0;
    std::vector<Norvex::IEventModel *> Events() const { return FindEventsOfType(eventTypeName); }

private:
    Norvex::ModelKind eventTypeName;
};

// Shows the popup of the first active event.
class EventPopupData final : public NamedEventPopupData {
public:
    static void Describe(TypeDescription<EventPopupData> type);

private:
    Norvex::IEventModel *FindEvent() const override;

    bool allowInactiveEvents = false;
};

// Shows the popup of the first event whose IStandardizedEventLayer says that it must open by itself now.
class StandardizedEventAutoPopPopupData : public NamedEventPopupData {
public:
    using AutoPopOn = AutoPopEventPopupValidator::AutoPopOn;

    bool IsDataValid(const Norvex::IContext *context) override;
    // Null if no event wants a popup.
    Norvex::IEventModel *TryGetValidEventModel() const;

    static void Describe(TypeDescription<StandardizedEventAutoPopPopupData> type);

protected:
    virtual bool IsModelValid(Norvex::IEventModel &model) const;

private:
    Norvex::IEventModel *FindEvent() const override { return TryGetValidEventModel(); }

    AutoPopOn autoPopOn = AutoPopOn::Activation;
};

// Shows an event's popup, and marks it as one that has opened by itself.
class AutoPopupLogEventPopupData final : public ValidatedEventPopupData {
public:
    std::shared_ptr<Norvex::PopupConfig> CreatePopupConfig(const SequenceContext &context) override;

    static void Describe(TypeDescription<AutoPopupLogEventPopupData> type);
};

}
