#include "LevelEditor/Workbench/GameFrame.h"

#include "Engine/UI/Desktop/ComboBox.h"
#include "Engine/UI/Desktop/DesktopDialog.h"
#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/Layout.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Window/Input.h"
#include "Hostside/Window/Screen.h"
#include "Hostside/Window/ScreenArea.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Configuration/UserSettingsDefinition.h"

#include <algorithm>

namespace LevelEditor {

using Hostside::Input;

static constinit ProcessWide<Ref<GameFrame>> present;

void GameFrame::OnCreated() {
    FrameLoop::Current().AddStep(FramePhase::Input, Delegate(this, &GameFrame::ShareInput));
    devices->SetTexts(PexlarConfigMain::AvailableDevices());
    devices->OnSelect.Add(
        {this, [this](int, const std::shared_ptr<Norvex::IconListItem> &device) { ChooseDevice(device->name); }});
}

void GameFrame::OnEnabled() {
    present.Get() = this;
    splitter->SetActive(!isBehind);
    InputShare::Divide(&GameFrame::PartOf);
}

void GameFrame::OnDisabled() {
    InputShare::Divide(nullptr);
    ScreenArea::Set(std::nullopt);
    Screen::SetUnsafeMargins({});
    if (splitter)
        splitter->SetActive(false);
}

void GameFrame::SetBehind(bool behind) {
    if (behind == isBehind)
        return;
    isBehind = behind;
    // Behind its siblings, the game fills the whole parent, and needs no room in the layout.
    GetComponent<LayoutElement>()->SetIgnoresLayout(behind);
    RectTransform &rect = *GetRectTransform();
    if (behind) {
        rect.SetAsFirstSibling();
        rect.SetAnchorMin({0, 0});
        rect.SetAnchorMax({1, 1});
        rect.SetSizeDelta({0, 0});
        rect.SetAnchoredPosition({0, 0});
    } else {
        rect.SetAsLastSibling();
    }
    bar->SetActive(!behind);
    splitter->SetActive(!behind && IsActiveAndEnabled());
}

// --- Simulated device ---

static bool IsWide(const UserSettingsDefinition &settings) {
    const auto rotation = settings.deviceRotationDict.find(settings.deviceSimulatorType);
    return rotation != settings.deviceRotationDict.end() && rotation->second != 0;
}

void GameFrame::Rotate() {
    UserSettingsDefinition &settings = UserSettingsDefinition::Instance();
    settings.deviceRotationDict[settings.deviceSimulatorType] = IsWide(settings) ? 0 : 90;
    settings.SaveSettings();
}

void GameFrame::ChooseDevice(const std::string &deviceName) {
    UserSettingsDefinition::Instance().ChooseDevice(deviceName);
}

// At this point of the frame, the layout is done, but nothing has been drawn yet.
void GameFrame::OnLateUpdate() { Fit(); }

void GameFrame::Fit() {
    const UserSettingsDefinition &settings = UserSettingsDefinition::Instance();
    // Selects the device in the list, as it may have been changed in the user's settings.
    const std::shared_ptr<Norvex::IconListItem> &shown = devices->SelectedItem();
    if (!shown || shown->name != settings.deviceSimulatorType)
        devices->SetSelectedIndexWithoutNotify(devices->FindItem(settings.deviceSimulatorType));
    const DeviceSizeInfo *const info = settings.DeviceInfo();
    Vector2 screen = info ? Vector2(info->screenResolution) : Vector2(1920, 1080);
    const bool isWide = IsWide(settings);
    if (!isWide)
        screen = {screen.y, screen.x};
    const std::array<Vector3, 4> corners = place->WorldCorners();
    const Rect room = Rect::MinMax(corners[0].XY(), corners[2].XY());
    const float scale = std::min(room.width / screen.x, room.height / screen.y);
    if (!(scale > 0))
        return;
    const Vector2Int size = Math::RoundToInt(screen * scale);
    const Vector2Int corner = Math::RoundToInt(room.Center() - Vector2(size) / 2);
    // room and corner are relative to the current screen area, so its origin is added when the new area is set.
    const Vector2 share(1 / room.width, 1 / room.height);
    const Vector2 min = (Vector2(corner) - room.Min()) * share;
    const Vector2 max = min + Vector2(size) * share;
    ScreenArea::Set(RectInt(corner + ScreenArea::Origin(), size));
    // Empty if no device is chosen: then the screen has no unsafe margins.
    const Rect safe = info ? isWide ? info->safeAreaLandscape : info->safeAreaPortrait : Rect();
    const Vector2 beyond = screen - safe.Max();
    Screen::SetUnsafeMargins(safe.height > 0 ? Vector4(safe.x, safe.y, beyond.x, beyond.y) * scale : Vector4());

    const auto spread = [](const Ref<RectTransform> &part, const Vector2 &from, const Vector2 &to) {
        part->SetAnchorMin(from);
        part->SetAnchorMax(to);
    };
    spread(device, min, max);
    spread(surroundings.at(0), {0, 0}, {min.x, 1});
    spread(surroundings.at(1), {max.x, 0}, {1, 1});
    spread(surroundings.at(2), {min.x, 0}, {max.x, min.y});
    spread(surroundings.at(3), {min.x, max.y}, {max.x, 1});
}

// --- Input ---

bool GameFrame::IsGameAt(const Vector2 &point) const {
    if (!Rect(Vector2::Zero, Vector2(Screen::Size())).Contains(point))
        return false;
    const EventSystem *const events = EventSystem::Current();
    const std::vector<RaycastHit> hits = events ? events->RaycastAll(point) : std::vector<RaycastHit>();
    return hits.empty() || hits.front().object->GetTransform()->Root() != GetTransform()->Root();
}

// Finds out whether the game gets the input. Called before a touch is handled: if the touch closes a list, that list
// must still cover the game.
void GameFrame::ShareInput() {
    if (!IsActiveAndEnabled())
        return;
    const std::span<const Touch> touches = Input::Touches();
    const auto touch = std::ranges::find(touches, TouchPhase::Began, &Touch::phase);
    if (touch != touches.end())
        hasKeys = hasPointer = IsGameAt(touch->position);
    else if (touches.empty())
        hasPointer = IsGameAt(Input::PointerPosition());
    // No keys for the game while a dialog of the workbench is open.
    hasKeys = hasKeys && Norvex::DesktopDialog::ModalCount() == 0;
    focusMark->SetActive(hasKeys);
}

InputShare::Part GameFrame::PartOf(const Component &component) {
    const GameFrame *const frame = present.Get().Get();
    if (!frame || component.GetTransform()->Root() == frame->GetTransform()->Root())
        return {};
    return {frame->hasKeys, frame->hasPointer};
}

void GameFrame::Describe(TypeDescription<GameFrame> type) {
    type.Base<RectComponent>()
        .Fields<&GameFrame::place, &GameFrame::surroundings, &GameFrame::device, &GameFrame::focusMark,
                &GameFrame::splitter, &GameFrame::devices, &GameFrame::bar>()
        .Methods<&GameFrame::Rotate, &GameFrame::ChooseDevice>();
}
DESCRIBED_TYPE(GameFrame, "LevelEditor.GameFrame")

}
