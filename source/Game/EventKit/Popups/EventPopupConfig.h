#pragma once

#include "Game/UI/PopupConfigs.h"

namespace Tarrowby {

// The base of the configurations of live events' popups.
struct EventPopupConfig : Norvex::PopupConfig {
    // While its event is there, or it names none.
    bool Valid() const override;
    static void Describe(TypeDescription<EventPopupConfig> type);

    // Of the event. Set by whoever opens the popup.
    std::string ID;

protected:
    bool IsEventUnderAgeSafe() const;
};

// For those that need nothing but their type.
template <int32_t popupType>
struct PlainEventPopupConfig : EventPopupConfig {
    PlainEventPopupConfig() { type = popupType; }
    static void Describe(TypeDescription<PlainEventPopupConfig> type) { type.template Base<EventPopupConfig>(); }
};

// It is kept from children, unless its event is made for them.
template <int32_t popupType>
struct UnderAgeSafePopupConfig : PlainEventPopupConfig<popupType> {
    bool Valid() const override { return EventPopupConfig::Valid() && this->IsEventUnderAgeSafe(); }
    static void Describe(TypeDescription<UnderAgeSafePopupConfig> type) { type.template Base<EventPopupConfig>(); }
};

// Such a configuration as an asset: ScriptableEventPopupConfig<> is any, ScriptableEventPopupConfig<T> holds a T.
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

// In the .cpp of the event: describes a configuration, and the asset that holds one under the same name with
// "Scriptable" before it.
#define DESCRIBED_EVENT_POPUP(Config)                                                                                  \
    DESCRIBED_TYPE(Config, "Tarrowby." #Config)                                                                        \
    DESCRIBED_TYPE(ScriptableEventPopupConfig<Config>, "Tarrowby.Scriptable" #Config)

// The same for one that needs nothing but its type, which this also defines.
#define PLAIN_EVENT_POPUP(Config, id)                                                                                  \
    using Config = PlainEventPopupConfig<CanvasViewType::id>;                                                          \
    DESCRIBED_EVENT_POPUP(Config)

}
