#pragma once

#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Window/InputShare.h"

#include <vector>

namespace Norvex {
class ComboBox;
}

namespace LevelEditor {

// The running game beside the workbench, on the screen of a device. The game takes that for the whole screen, and hears
// only the touches that begin there and the keys that are typed after one of them.
class GameFrame final : public RectComponent {
public:
    // Between upright and wide.
    void Rotate();
    void ChooseDevice(const std::string &deviceName);

    // Behind the project, for tools that only need what the game offers: it goes on, but nobody sees or touches it.
    void SetBehind(bool behind);
    bool IsBehind() const { return isBehind; }

    static void Describe(TypeDescription<GameFrame> type);

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void ShareInput();
    void OnLateUpdate() override;
    void Fit();
    bool IsGameAt(const Vector2 &point) const;
    static InputShare::Part PartOf(const Component &component);

    // Where the device may lie. Four parts of it cover what the game leaves free: left, right, below and above.
    Ref<RectTransform> place;
    std::vector<Ref<RectTransform>> surroundings;
    // Around the screen.
    Ref<RectTransform> device;
    // What stands over it.
    Ref<SceneObject> bar;
    // Shown while the game has the keys.
    Ref<SceneObject> focusMark;
    // Between the game and the rest, and only there while both are.
    Ref<SceneObject> splitter;
    Ref<Norvex::ComboBox> devices;

    bool isBehind = false;
    bool hasKeys = false;
    bool hasPointer = false;
};

}
