/*
 * Lets the player pick the animation speed with a stepping button, a two-way toggle or a
 * drop-down. Each control reads the speed from the AnimationSpeedController when it binds, and
 * writes the new one back when it is used. The stepper and the drop-down depend on the
 * controller's list of speeds, whereas the toggle knows only its own two values.
 */
#include "Game/Settings/SpeedControls.h"

#include "Game/Flow/Speed/AnimationSpeedController.h"

#include "Engine/UI/Text/TranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Dropdown.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// Looks the controller up at every call, so no control holds on to it. The service must exist
// before a control is bound or used.
static AnimationSpeedController &SpeedController() { return *ServiceRef<AnimationSpeedController>(); }

// --- Stepping through the speeds ---

void SettingsGameSpeedOption::Bind() {
    currentSpeed = SpeedController().CurrentSpeed();
    Show();
}

void SettingsGameSpeedOption::Show() { text->SetText(Format("{0}{1}", currentSpeed, postString)); }

void SettingsGameSpeedOption::NextOption() {
    const std::vector<float> options = SpeedController().SpeedOptions();
    if (options.empty())
        return;
    // A speed that isn't in the list gives an index equal to the size. With 1, 1.5 and 2 offered,
    // a current speed of 2 gives (2 + 1) % 3 = 0 and wraps to 1, while an unlisted 3 gives (3 + 1)
    // % 3 = 1 and so 1.5.
    const size_t index = std::ranges::find(options, currentSpeed) - options.begin();
    currentSpeed = options[(index + 1) % options.size()];
    SpeedController().SetCurrentSpeed(currentSpeed);
    Show();
}

// --- Single or double speed ---

void SettingsGameSpeedToggle::Bind() { Show(int32_t(std::nearbyint(SpeedController().CurrentSpeed()))); }

// Whatever isn't 1 appears as double speed: a speed of 3 shows the second image, and the next
// Toggle goes to 1.
void SettingsGameSpeedToggle::Show(int32_t speed) {
    currentSpeed = speed;
    image1x->Host()->SetActive(speed == speed1x);
    image2x->Host()->SetActive(speed != speed1x);
}

void SettingsGameSpeedToggle::Toggle() {
    // Show also stores the new speed in currentSpeed, so it must run before the controller is
    // told.
    Show(currentSpeed == speed1x ? speed2x : speed1x);
    SpeedController().SetCurrentSpeed(float(currentSpeed));
}

// --- The list of speeds ---

void AnimationSpeedDropdown::OnCreated() {
    AbstractBindableComponent::OnCreated();
    // The entries contain translated text, so they are built again when the language changes.
    TranslationService::WhenLocaleChanges(Delegate(this, &AnimationSpeedDropdown::BuildOptions));
    BuildOptions();
}

void AnimationSpeedDropdown::BuildOptions() {
    std::vector<DropdownOption> options;
    for (const float option : SpeedController().SpeedOptions())
        options.push_back({Format("{0} {1}x", Services::Translation()->Translate("animation_speed"), option)});
    // The entries keep the order of SpeedOptions, because Bind and Change use the position in one
    // list as the index into the other.
    speed->SetOptions(std::move(options));
    ShowChoice();
}

void AnimationSpeedDropdown::ShowChoice() { current->SetText(speed->ChosenText()); }

void AnimationSpeedDropdown::Bind() {
    const std::vector<float> options = SpeedController().SpeedOptions();
    // If no option equals the current speed exactly, the drop-down keeps its earlier choice. The
    // value is set without notifying, so that showing the speed doesn't count as choosing it.
    for (size_t i = 0; i < options.size(); ++i)
        if (options[i] == SpeedController().CurrentSpeed())
            speed->SetValueWithoutNotify(int(i));
    UpdateIcon();
    ShowChoice();
}

void AnimationSpeedDropdown::Change() {
    const std::vector<float> options = SpeedController().SpeedOptions();
    if (speed->Value() < 0 || size_t(speed->Value()) >= options.size())
        return;
    SpeedController().SetCurrentSpeed(options[size_t(speed->Value())]);
    UpdateIcon();
    ShowChoice();
}

void AnimationSpeedDropdown::UpdateIcon() const {
    if (!icon)
        return;
    // Takes the last entry for the fastest, so the controller's list must be in ascending order.
    // With three speeds that is index 2.
    const bool isFastest = speed->Value() == int(speed->Options().size()) - 1;
    Vector3 scale = icon->GetTransform()->LocalScale();
    scale.x = isFastest ? 1 : -1;
    icon->GetTransform()->SetLocalScale(scale);
}

// --- Descriptions ---

void SettingsGameSpeedOption::Describe(TypeDescription<SettingsGameSpeedOption> type) {
    type.Base<AbstractBindableComponent>()
        .Fields<&SettingsGameSpeedOption::pointer, &SettingsGameSpeedOption::text>()
        .Methods<&SettingsGameSpeedOption::NextOption>();
}
void SettingsGameSpeedToggle::Describe(TypeDescription<SettingsGameSpeedToggle> type) {
    using Self = SettingsGameSpeedToggle;
    type.Base<AbstractBindableComponent>().Fields<&Self::image1x, &Self::image2x>().Methods<&Self::Toggle>();
}
void AnimationSpeedDropdown::Describe(TypeDescription<AnimationSpeedDropdown> type) {
    type.Base<AbstractBindableComponent>()
        .Fields<&AnimationSpeedDropdown::speed, &AnimationSpeedDropdown::current, &AnimationSpeedDropdown::icon>()
        .Methods<&AnimationSpeedDropdown::Change>();
}
DESCRIBED_TYPE(SettingsGameSpeedOption, "Tarrowby.SettingsGameSpeedOption")
DESCRIBED_TYPE(SettingsGameSpeedToggle, "Tarrowby.SettingsGameSpeedToggle")
DESCRIBED_TYPE(AnimationSpeedDropdown, "Tarrowby.AnimationSpeedDropdown")

}
