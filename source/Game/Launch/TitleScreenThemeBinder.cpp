/*
 * Chooses between the theme's background and the default one, instantiates it under this object,
 * and dispatches FinishedLoadingTitleScreen. The splash leaves and the title's delay begins on
 * that event, so the launch depends on it being sent even when no background could be loaded.
 */
#include "Game/Events/LaunchEvents.h"
#include "Game/Themes/MapThemeData.h"
#include "Game/Themes/ThemeBinder.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Transform.h"

namespace Tarrowby {

// Puts the theme's background behind the title, or the usual one. Then reports that the title screen is ready to be
// seen.
class TitleScreenThemeBinder final : public AbstractThemeBinder<TitleScreenThemeData> {
public:
    static void Describe(TypeDescription<TitleScreenThemeBinder> type) {
        type.Base<AbstractBindableComponent>().Fields<&TitleScreenThemeBinder::defaultBackground>();
    }

protected:
    void LoadThemeData(Delegate<void(TitleScreenThemeData *)> callback) override {
        themeService->LoadThemeDataContainer(callback, IThemeService::Priority::High);
    }
    void BindThemeData(TitleScreenThemeData *themeData) override {
        // A missing theme and a theme without a background are treated alike: both lead to the
        // default.
        if (themeData && themeData->BackgroundTemplate)
            return InstantiateBackground(themeData->BackgroundTemplate);
        Norvex::Services::Asset()
            ->Load<SceneObject>(defaultBackground, IThemeService::Priority::High)
            ->WithValue(Delegate(this, &TitleScreenThemeBinder::InstantiateBackground));
    }

private:
    void InstantiateBackground(const Ref<SceneObject> &backgroundTemplate) {
        // An empty template leaves the present background in place, and a repeated one is not
        // built again. The template is remembered separately, because the instance made from it is
        // a different object.
        if (backgroundTemplate && backgroundTemplate != shownTemplate) {
            shownTemplate = backgroundTemplate;
            Destroy(background);
            background = Instantiate(backgroundTemplate, GetTransform());
            // As the first sibling, the background lies behind the other children.
            background->GetTransform()->SetAsFirstSibling();
        }
        // Stands outside the condition on purpose: skipping it for an empty or unchanged template
        // could leave the splash waiting.
        Norvex::Services::Event()->Dispatch<FinishedLoadingTitleScreen>();
    }

    WeakReference defaultBackground;
    Ref<SceneObject> shownTemplate;
    Ref<SceneObject> background;
};
DESCRIBED_TYPE(TitleScreenThemeBinder, "Tarrowby.TitleScreenThemeBinder")

}
