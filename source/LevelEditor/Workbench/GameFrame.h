#pragma once

#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Window/InputShare.h"

#include <vector>

namespace Norvex {
class ComboBox;
}

namespace LevelEditor {

// The running game beside the workbench, in a simulated device that the game takes for the whole screen. It only gets
// touches that begin there, and the keys that are typed after them.
class GameFrame final : public RectComponent {
public:
    // Turns the device from portrait to landscape, or back.
    void Rotate();
    void ChooseDevice(const std::string &deviceName);

    // If true, hides the game behind the workbench, for tools that needn't show it. It goes on, but can't be touched.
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

    // The area for the device, and the four panels that cover the rest of it: to the left, to the right, below and
    // above.
    Ref<RectTransform> place;
    std::vector<Ref<RectTransform>> surroundings;
    // The frame around the screen.
    Ref<RectTransform> device;
    // The bar above the device.
    Ref<SceneObject> bar;
    // Shown while the game has the keys.
    Ref<SceneObject> focusMark;
    // Between the game and the project. Only shown while both are visible.
    Ref<SceneObject> splitter;
    Ref<Norvex::ComboBox> devices;

    bool isBehind = false;
    bool hasKeys = false;
    bool hasPointer = false;
};

}
