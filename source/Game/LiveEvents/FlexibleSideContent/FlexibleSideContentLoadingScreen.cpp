/*
 * Shows the background of an event's theme on its loading screen, by two loads in a row: first the
 * theme data, then the sprite it refers to. The sprite that the image has at creation stays until
 * the second load answers, and is put back if no theme comes. The component driver and the icon
 * are bound at once, without waiting for either load.
 */
#include "Game/Launch/LoadingScreens.h"
#include "Game/LiveEvents/FlexibleSideContent/IFlexibleSideContentGemModel.h"

#include "Engine/UI/Binding/ComponentDrivers.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/Image.h"

namespace Tarrowby {

// Covers the way into a side world, with the background of its event.
class FlexibleSideContentLoadingScreen final : public StandardEventModelLoadingScreen<IFlexibleSideContentGemModel> {
public:
    static void Describe(TypeDescription<FlexibleSideContentLoadingScreen> type) {
        type.Base<StandardEventModelLoadingScreen<>>()
            .Field<&FlexibleSideContentLoadingScreen::backgroundImage>("backgroundImage")
            .Field<&FlexibleSideContentLoadingScreen::animator>("animator")
            .Field<&FlexibleSideContentLoadingScreen::eventModelComponentDriver>("eventModelComponentDriver");
    }

protected:
    // Has to be read before a theme replaces the sprite, or there would be no default to go back
    // to.
    void OnCreated() override { defaultBackground = backgroundImage ? backgroundImage->Sprite() : nullptr; }

    void OnEventModelResolved() override {
        if (eventModelComponentDriver) {
            // The components are given the model before they are bound to it.
            eventModelComponentDriver->SetupComponents(EventModel());
            eventModelComponentDriver->Bind();
        }
        if (auto *icon = GetComponentInChildren<IFlexibleSideContentMainIcon>(true))
            icon->BindModel(*EventModel());
        EventModel()->LoadThemeData(Delegate(this, &FlexibleSideContentLoadingScreen::ApplyTheme));
    }

private:
    // Without a theme the default returns; a theme without a background leaves the present sprite.
    // The model is checked again because this may be called late, when the screen no longer has
    // one.
    void ApplyTheme(const FlexibleSideContentThemeData *theme) {
        if (!theme)
            RestoreDefaultBackground();
        else if (!theme->loadingBackground.IsEmpty() && EventModel())
            EventModel()->LoadThemeAsset(theme->loadingBackground, Type::Of<Sprite>(),
                                         Delegate(this, &FlexibleSideContentLoadingScreen::ShowBackground));
    }
    void RestoreDefaultBackground() { ShowBackground(defaultBackground.Get()); }
    // An asset that is null or no sprite changes nothing, so a failed load doesn't blank the
    // image.
    void ShowBackground(Object *asset) {
        if (auto *sprite = dynamic_cast<Sprite *>(asset); sprite && backgroundImage)
            backgroundImage->SetSprite(sprite);
    }

    Ref<Image> backgroundImage;
    Ref<Animator> animator;
    Ref<Norvex::AbstractComponentDriver<Norvex::IEventModel *>> eventModelComponentDriver;
    Ref<Sprite> defaultBackground;
};
DESCRIBED_TYPE(FlexibleSideContentLoadingScreen, "Tarrowby.FlexibleSideContentLoadingScreen")

}
