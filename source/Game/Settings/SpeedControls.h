#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"

namespace Hostside {
class Dropdown;
class Image;
class Label;
}

// Three ways to choose how fast the game runs.
namespace Tarrowby {

// Steps through the speeds that are offered. Wire a button to it.
class SettingsGameSpeedOption final : public Norvex::AbstractBindableComponent {
public:
    static constexpr std::string_view postString = "x";

    // Chooses the next of the offered speeds, or the second of them if the current speed isn't offered.
    void NextOption();

    void Bind() override;
    void Unbind() override {}

    static void Describe(TypeDescription<SettingsGameSpeedOption> type);

private:
    void Show();

    float currentSpeed = 1;
    Ref<Image> pointer;
    Ref<Label> text;
};

// Single or double speed.
class SettingsGameSpeedToggle final : public Norvex::AbstractBindableComponent {
public:
    void Toggle();

    void Bind() override;
    void Unbind() override {}

    static void Describe(TypeDescription<SettingsGameSpeedToggle> type);

private:
    static constexpr int32_t speed1x = 1;
    static constexpr int32_t speed2x = 2;

    void Show(int32_t speed);

    int32_t currentSpeed = speed1x;
    Ref<Image> image1x;
    Ref<Image> image2x;
};

// All speeds in a list. Wire its drop-down to Change.
class AnimationSpeedDropdown final : public Norvex::AbstractBindableComponent {
public:
    void Change();

    void Bind() override;
    void Unbind() override {}

    static void Describe(TypeDescription<AnimationSpeedDropdown> type);

protected:
    void OnCreated() override;

private:
    void BuildOptions();
    void ShowChoice();
    void UpdateIcon() const;

    Ref<Dropdown> speed;
    Ref<Label> current;
    // Mirrored unless the fastest speed is chosen. May be null.
    Ref<Image> icon;
};

}
