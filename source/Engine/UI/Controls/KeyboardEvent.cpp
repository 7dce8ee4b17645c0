/*
 * Polls each configured key on every update and invokes its press list before its release list, so
 * a key reported as both pressed and released in one update runs both, in that order.
 */
#include "Engine/UI/Controls/KeyboardEvent.h"

#include "Foundation/Describe.h"
#include "Hostside/Window/Input.h"

namespace Norvex {

void KeyboardEvent::OnUpdate() {
    for (const Key &key : keys) {
        if (Input::WentDown(key.keyCode))
            key.onDown.Invoke();
        if (Input::WentUp(key.keyCode))
            key.onUp.Invoke();
    }
}

void KeyboardEvent::Key::Describe(TypeDescription<Key> type) {
    type.Fields<&Key::name, &Key::keyCode, &Key::onDown, &Key::onUp>();
}
void KeyboardEvent::Describe(TypeDescription<KeyboardEvent> type) {
    type.Base<Component>().Fields<&KeyboardEvent::keys>();
}
DESCRIBED_TYPE(KeyboardEvent, "Norvex.KeyboardEvent")

}
