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

// Tells the player something. Without a text for it, a part is left out. Analytics know it by its keys.
class BasicMessagePopup : public BasePopup<BasicMessagePopupConfig> {
public:
    // As a configuration's buttonImageKey; any other gives a green one.
    static constexpr std::string_view RED_BUTTON = "ui_button_red_big";

    // The picture and the material stay where none is named.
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
    // For a card that no layout sizes: without the button it is lower by that.
    Ref<RectTransform> bgRectTransform;
    Ref<RectTransform> buttonRectTransform;
    // The button has pictures of its own for its colours, or is shaded.
    Ref<Image> affirmativeButtonFace;
    Ref<TwoColorGradient> affiramtiveButtonBase;
    Ref<TwoColorGradient> affiramtiveButtonFrame;
    ButtonColor greenButtonColors;
    ButtonColor redButtonColors;

    Vector2 originalBgSize;
};

}
