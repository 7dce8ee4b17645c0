#pragma once

#include "Game/UI/PopupConfigs.h"

namespace Tarrowby {

// The base of the configurations of live events' popups.
struct EventPopupConfig : Norvex::PopupConfig {
    // Valid while its event is there, or if it names none.
    bool Valid() const override;
    static void Describe(TypeDescription<EventPopupConfig> type);

    // The event's id, which is set by the code that opens the popup.
    std::string ID;

protected:
    bool IsEventUnderAgeSafe() const;
};

// The configuration of a popup that needs nothing but its type.
template <int32_t popupType>
struct PlainEventPopupConfig : EventPopupConfig {
    PlainEventPopupConfig() { type = popupType; }
    static void Describe(TypeDescription<PlainEventPopupConfig> type) { type.template Base<EventPopupConfig>(); }
};

// A popup that is kept from children, unless its event is made for them.
template <int32_t popupType>
struct UnderAgeSafePopupConfig : PlainEventPopupConfig<popupType> {
    bool Valid() const override { return EventPopupConfig::Valid() && this->IsEventUnderAgeSafe(); }
    static void Describe(TypeDescription<UnderAgeSafePopupConfig> type) { type.template Base<EventPopupConfig>(); }
};

// An asset that holds an event popup's configuration. For a certain configuration class T, the asset class is
// ScriptableEventPopupConfig<T>.
class EventPopupTemplate : public ScriptablePopupConfig<> {
public:
    std::shared_ptr<EventPopupConfig> EventConfig() const {
        return std::static_pointer_cast<EventPopupConfig>(Config());
    }
    // A copy of the configuration, so that one asset serves any number of events.
    std::shared_ptr<EventPopupConfig> InstanceFor(std::string eventId) const;

    static void Describe(TypeDescription<EventPopupTemplate> type);
};
template <typename T = void>
using ScriptableEventPopupConfig =
    std::conditional_t<std::is_void_v<T>, EventPopupTemplate, ScriptablePopupConfig<T, EventPopupTemplate>>;

// Describes a configuration, and the asset class that holds it, whose name is the same with "Scriptable" before it. For
// the .cpp file of the event.
#define DESCRIBED_EVENT_POPUP(Config)                                                                                  \
    DESCRIBED_TYPE(Config, "Tarrowby." #Config)                                                                        \
    DESCRIBED_TYPE(ScriptableEventPopupConfig<Config>, "Tarrowby.Scriptable" #Config)

// Defines and describes a configuration that needs nothing but its type.
#define PLAIN_EVENT_POPUP(Config, id)                                                                                  \
    using Config = PlainEventPopupConfig<CanvasViewType::id>;                                                          \
    DESCRIBED_EVENT_POPUP(Config)

}
