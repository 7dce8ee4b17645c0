#pragma once

#include "Game/UI/BasePopup.h"
#include "Game/UI/PopupConfigs.h"

#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Hostside {
class Image;
class TwoColorGradient;
}

namespace Tarrowby {

// Tells the player something. Parts without a text are left out. Analytics know the popup by its text keys.
class BasicMessagePopup : public BasePopup<BasicMessagePopupConfig> {
public:
    // The buttonImageKey for a red button; any other gives a green one.
    static constexpr std::string_view RED_BUTTON = "ui_button_red_big";

    // The looks of a button. If the face or the material is null, the button keeps the one that it has.
    struct ButtonColor {
        Color topGradient = Color::White;
        Color bottomGradient = Color::White;
        Ref<Material> textMaterial;
        Ref<Sprite> face;

        static void Describe(TypeDescription<ButtonColor> type);
    };

    void SetAffirmativeButtonColor(const ButtonColor &buttonColor);

    static void Describe(TypeDescription<BasicMessagePopup> type);

protected:
    void OnCreated() override;
    bool Setup() override;
    void DispatchPopupDisplayedEvent() override;
    void OnButtonClickedForTracking(Button &button) override;

private:
    void Track(Norvex::TrackedPopupEvent &event) const;

    Ref<SceneObject> closeButton;
    Ref<SceneObject> affirmativeButton;
    Ref<SceneObject> titleBar;
    Ref<Label> titleText;
    Ref<Label> mainText;
    Ref<Label> affirmativeText;
    // Only set for a card whose size isn't set by a layout. If there is no button, the card's height shrinks by the
    // button's height.
    Ref<RectTransform> bgRectTransform;
    Ref<RectTransform> buttonRectTransform;
    // The button's colour comes from a picture of its face, or from shades of its base and frame.
    Ref<Image> affirmativeButtonFace;
    Ref<TwoColorGradient> affiramtiveButtonBase;
    Ref<TwoColorGradient> affiramtiveButtonFrame;
    ButtonColor greenButtonColors;
    ButtonColor redButtonColors;

    Vector2 originalBgSize;
};

}
