/*
 * Turns key presses into actions for testers, and lets them choose the keys. A DebugHotKey takes
 * its key from the stored choices when it is created, registers with the debug service and then
 * checks the input at each update; the menu's events switch it off and on. HotKeysDebugWidget gets
 * the registered hot keys from that service and makes a row for each. After a click on a row it
 * waits for a key, which UpdateHotKey applies and stores.
 */
#include "Game/Debug/DebugHotKey.h"

#include "Game/Debug/DebugPersistable.h"
#include "Game/Debug/IDebugService.h"
#include "Game/Debug/KeyboardQuickScroller.h"

#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Numbers.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"
#include "Hostside/Window/Input.h"

namespace Tarrowby {

using namespace Norvex;

// Keys without a name are written as numbers.
static std::optional<KeyCode> KeyNamed(std::string_view text) {
    if (const std::optional<KeyCode> named = ParseEnum<KeyCode>(text))
        return named;
    const std::optional<int32_t> number = TryParse<int32_t>(text);
    // An empty optional compares less than 0, so a text that isn't a number fails the first test.
    // Zero, negative numbers and codes from Mouse0 up are refused too.
    return number > 0 && number < int32_t(KeyCode::Mouse0) ? std::optional(KeyCode(*number)) : std::nullopt;
}

void DebugHotKey::OnCreated() {
    const Dictionary chosen = ServiceRef<IDebugPersistable>()->HotKeys();
    const Value *name = chosen.Find(actionKey);
    // The default key is used in three cases: nothing is stored for this action, the stored value
    // isn't text, or the text names no key.
    hotKeyCode = (name && name->IsText() ? KeyNamed(name->AsText()) : std::nullopt).value_or(defaultHotKey);
    Services::Event()->AddEventHandler<DebugMenuOpen>(this, &DebugHotKey::OnMenuOpen);
    Services::Event()->AddEventHandler<DebugMenuClose>(this, &DebugHotKey::OnMenuClose);
    ServiceRef<IDebugService>()->Register(*this);
}

void DebugHotKey::OnDestroyed() {
    CoreBehaviour::OnDestroyed();
    // The service may already be gone when this object ends, so it is tested here, unlike in
    // OnCreated.
    if (const ServiceRef<IDebugService> debug; debug)
        debug->Unregister(*this);
}

void DebugHotKey::OnUpdate() {
    if (isEnabled && hotKeyCode != KeyCode::None && Input::WentDown(hotKeyCode) && !TextField::Focused())
        OnHotKeyPressed();
}

void DebugHotKey::UpdateHotKey(KeyCode newCode) {
    hotKeyCode = newCode;
    const ServiceRef<IDebugPersistable> stored;
    // KeyNamed reads this name back when the hot key is created the next time.
    stored->HotKeys().Set(actionKey, NameOf(newCode));
    stored->Commit();
}

std::string DebugHotKey::TextOf(KeyCode key) { return key == KeyCode::None ? "(No Key Set)" : NameOf(key); }

void DebugHotKey::Describe(TypeDescription<DebugHotKey> type) {
    type.Base<Component>()
        .Fields<&DebugHotKey::onHotKeyPressed, &DebugHotKey::actionKey, &DebugHotKey::defaultHotKey>()
        .Methods<&DebugHotKey::OnHotKeyPressed>();
}
DESCRIBED_TYPE(DebugHotKey, "Tarrowby.DebugHotKey")

// --- Choosing keys ---

void HotKeysDebugWidget::OnCreated() {
    for (const Ref<DebugHotKey> &hotKey : ServiceRef<IDebugService>()->HotKeys())
        if (hotKey)
            CreateElement(*hotKey, hotKey->ActionKey(), DebugHotKey::TextOf(hotKey->HotKeyCode()));
    FrameLoop::Current().AddStep(FramePhase::Input, Delegate(this, &HotKeysDebugWidget::OnInput));
}

void HotKeysDebugWidget::CreateElement(DebugHotKey &hotKey, std::string_view actionText, std::string_view keyText) {
    SceneObject &row = *Instantiate(hotKeyTemplate, hotKeyContainer.Get());
    row.SetName(std::string(actionText));
    row.GetComponentInChildren<Label>(true)->SetText(actionText);
    Button &button = *row.GetComponentInChildren<Button>(true);
    Label &label = *button.GetComponentInChildren<Label>(true);
    label.SetText(keyText);
    // The click carries the hot key together with its label, so that EndWaiting can later restore
    // the text of the right row.
    button.Clicked.Add({this, [this, chosen = SelectedHotKey{&hotKey, &label}] { GetUserHotKey(chosen); }});
    row.SetActive(true);
}

void HotKeysDebugWidget::GetUserHotKey(const SelectedHotKey &chosen) {
    // Ends an earlier wait first, so that a row still showing "Press Any Key" gets its own text
    // back. This must come before the scroller is switched off below, because EndWaiting switches
    // it on.
    EndWaiting();
    currentlySelectedHotKey = chosen;
    chosen.buttonText->SetText("Press Any Key");
    waitingForNewKey = true;
    if (auto *scroller = GetComponentInParent<KeyboardQuickScroller>())
        scroller->SetEnabled(false);
}

// Makes the next key that is pressed the new hot key. Runs at the beginning of a frame, so that nothing else reacts to
// that key. The key that pressed the button doesn't count: that was in an earlier frame.
void HotKeysDebugWidget::OnInput() {
    if (!waitingForNewKey || !Input::AnyWentDown())
        return;
    bool isTaken = false;
    // Codes from Mouse0 up are out of range, so a mouse click alone leaves the widget waiting. If
    // keys 5 and 9 go down in the same frame, both are taken and set in turn, and 9 stays.
    for (int key = 1; key < int(KeyCode::Mouse0); ++key) {
        if (!Input::Take(KeyCode(key)))
            continue;
        ChangeHotKey(KeyCode(key));
        isTaken = true;
    }
    // Comes after the change, since EndWaiting takes the row's text from the hot key.
    if (isTaken)
        EndWaiting();
}

void HotKeysDebugWidget::ChangeHotKey(KeyCode code) {
    const std::vector<Ref<DebugHotKey>> hotKeys = ServiceRef<IDebugService>()->HotKeys();
    // Looks among the hot keys registered now, by action name. If none matches, no key is changed.
    const auto selected = std::ranges::find_if(hotKeys, [this](const Ref<DebugHotKey> &hotKey) {
        return hotKey && currentlySelectedHotKey.hotKey &&
               hotKey->ActionKey() == currentlySelectedHotKey.hotKey->ActionKey();
    });
    if (selected != hotKeys.end())
        (*selected)->UpdateHotKey(code);
}

// Also called if the canvas closes while a key is awaited. The hot key then stays as it was.
void HotKeysDebugWidget::EndWaiting() {
    // The flag is cleared as it is read, so a call without a wait, as OnDisabled may make, leaves
    // the label and the scroller alone.
    if (!std::exchange(waitingForNewKey, false))
        return;
    if (currentlySelectedHotKey.hotKey && currentlySelectedHotKey.buttonText)
        currentlySelectedHotKey.buttonText->SetText(DebugHotKey::TextOf(currentlySelectedHotKey.hotKey->HotKeyCode()));
    if (auto *scroller = GetComponentInParent<KeyboardQuickScroller>(true))
        scroller->SetEnabled(true);
}

void HotKeysDebugWidget::Describe(TypeDescription<HotKeysDebugWidget> type) {
    type.Base<Component>().Fields<&HotKeysDebugWidget::hotKeyContainer, &HotKeysDebugWidget::hotKeyTemplate>();
}
DESCRIBED_TYPE(HotKeysDebugWidget, "Tarrowby.HotKeysDebugWidget")

}
