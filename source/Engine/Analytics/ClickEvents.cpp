/*
 * Determines the name under which a button's clicks are reported, and describes the types of the
 * click and show events.
 */
#include "Engine/Analytics/ClickEvents.h"

#include "Engine/Analytics/AppItemShowedEvent.h"
#include "Foundation/Describe.h"

namespace Norvex {

// The first overrider that returns a value wins, even if the text is empty; one that returns
// nullopt leaves the choice to the next.
std::string ClickIdentifierOf(const Component &button) {
    for (const IButtonIdOverrider *overrider : button.GetComponents<IButtonIdOverrider>())
        if (std::optional<std::string> id = overrider->IdOverride())
            return *std::move(id);
    return button.Name();
}

void AppItemClickedEvent::Reset() {
    itemID = Identifier = categoryID = "";
    // Leaves no map at all, rather than an empty one.
    data.reset();
}

void AppItemClickedEvent::Describe(TypeDescription<AppItemClickedEvent> type) { type.Interface<IGameEvent>(); }
DESCRIBED_TYPE(AppItemClickedEvent, "Norvex.AppItemClickedEvent")

void AppItemShowedEvent::Describe(TypeDescription<AppItemShowedEvent> type) { type.Interface<IGameEvent>(); }
DESCRIBED_TYPE(AppItemShowedEvent, "Norvex.AppItemShowedEvent")

void DefaultButtonIdOverrider::Describe(TypeDescription<DefaultButtonIdOverrider> type) {
    type.Base<Component>().Fields<&DefaultButtonIdOverrider::idOverride>();
}
DESCRIBED_TYPE(DefaultButtonIdOverrider, "Norvex.DefaultButtonIdOverrider")

}
