/*
 * Controls what the player sees of the pointers to the vibration setting. The manager gives its
 * condition to a list of visibility controllers and has them refreshed when it is bound and when
 * HapticsReintegrationCompletedEvent arrives. Another component fills a label with translated
 * text. The remaining types add no behaviour of their own.
 */
#include "Game/Events/HudEvents.h"
#include "Game/Haptics/HapticsReintegrationService.h"
#include "Game/UI/Binding/ConditionalVisibilityController.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Text/Label.h"

// Components that point the player to the switch for vibration.
namespace Tarrowby {

using Norvex::Services;

// Shows the signs that point the way to the settings, until the player has been there.
class HapticsReintegrationMapUIManager final : public Norvex::AbstractBindableComponent {
public:
    // Asks the service anew at each call, so a refresh after the completed event sees the current
    // state.
    bool ShouldShow() const { return Norvex::ServiceRef<HapticsReintegrationService>()->TutorialIsActive(); }

    void Bind() override {
        // The condition is registered before the first refresh; otherwise that refresh would run
        // without it, and the signs could be wrong until the next event.
        for (const auto &controller : visibilityControllers)
            controller->Register(Delegate(this, &Self::ShouldShow));
        RefreshUI();
        handlers.Add<HapticsReintegrationCompletedEvent>(this, &Self::RefreshUI);
    }
    void Unbind() override {
        // Builds a delegate from the same object and method as in Bind, which is how the
        // controllers can tell which condition to remove. Keep the two in step.
        for (const auto &controller : visibilityControllers)
            controller->Remove(Delegate(this, &Self::ShouldShow));
        handlers.Remove();
    }
    void RefreshUI() {
        for (const auto &controller : visibilityControllers)
            controller->RefreshState();
    }

    static void Describe(TypeDescription<HapticsReintegrationMapUIManager> type) {
        type.Base<AbstractBindableComponent>().Fields<&Self::visibilityControllers>();
    }

private:
    using Self = HapticsReintegrationMapUIManager;

    std::vector<Ref<ConditionalVisibilityController>> visibilityControllers;
    Norvex::BusHandlers handlers;
};

// Inherits all its behaviour; it only gives the controller a type of its own.
class SettingsSpeechBubbleVisibilityController final : public ConditionalVisibilityController {
public:
    static void Describe(TypeDescription<SettingsSpeechBubbleVisibilityController> type) {
        type.Base<ConditionalVisibilityController>();
    }
};

class HapticsBubbleTextBinder final : public Norvex::AbstractBindableComponent {
public:
    // The text is set once per Bind, so a later change of translationKey or of the language shows
    // only after binding again. textMesh must be assigned by then, as it is used without a check.
    void Bind() override { textMesh->SetText(Services::Translation()->Translate(translationKey)); }
    void Unbind() override {}

    static void Describe(TypeDescription<HapticsBubbleTextBinder> type) {
        type.Base<AbstractBindableComponent>()
            .Fields<&HapticsBubbleTextBinder::textMesh, &HapticsBubbleTextBinder::translationKey>();
    }

private:
    Ref<Label> textMesh;
    std::string translationKey;
};

// Does nothing: a mere mark that designers can put on an object.
class ToggleDetector final : public Component {
public:
    static void Describe(TypeDescription<ToggleDetector> type) { type.Base<Component>(); }
};

// The registered names are plain strings, so renaming a class does not change them.
DESCRIBED_TYPE(HapticsReintegrationMapUIManager, "Tarrowby.HapticsReintegrationMapUIManager")
DESCRIBED_TYPE(SettingsSpeechBubbleVisibilityController, "Tarrowby.SettingsSpeechBubbleVisibilityController")
DESCRIBED_TYPE(HapticsBubbleTextBinder, "Tarrowby.HapticsBubbleTextBinder")
DESCRIBED_TYPE(ToggleDetector, "Tarrowby.ToggleDetector")

}
