/*
 * Puts the season's pictures and title on the badge, on the icons that fly to it and on the
 * welcome banner. The badge and banner binders receive the theme in BindThemeData, which overrides
 * a method of their base class and has to cope with a null theme. The flying icon has no such
 * base: it asks the theme service once, when it is created, and binds whatever arrives.
 */
#include "Game/Themes/StoreThemeData.h"
#include "Game/Themes/ThemeBinder.h"
#include "Game/Themes/ThemedImage.h"

#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Text/Label.h"

// These binders show the pass's badge and welcome banner in the season's theme.
namespace Tarrowby {

class PastryPassBadgeThemeBinder final : public AbstractThemeBinder<PastryPassThemeData> {
public:
    static void Describe(TypeDescription<PastryPassBadgeThemeBinder> type) {
        type.Base<AbstractBindableComponent>().Fields<&PastryPassBadgeThemeBinder::themedImage>();
    }

private:
    void BindThemeData(PastryPassThemeData *themeData) override {
        // The check keeps a layout without a badge image from reaching BindSprite. With an image
        // but no theme, the sprite passed on is null.
        if (themedImage.GetImage())
            themedImage.BindSprite(themeData ? themeData->badgeSprite.Get() : nullptr);
    }

    // The image that shows the theme's badge. Designers may leave it out.
    ThemedImage themedImage;
};
DESCRIBED_TYPE(PastryPassBadgeThemeBinder, "Tarrowby.PastryPassBadgeThemeBinder")

// Shows the season's picture on an icon that flies to the badge. The icon keeps it when the theme changes.
class PastryPassBadgeTweenerThemeBinder final : public Component {
public:
    static void Describe(TypeDescription<PastryPassBadgeTweenerThemeBinder> type) {
        type.Base<Component>().Fields<&PastryPassBadgeTweenerThemeBinder::image>();
    }

private:
    void OnCreated() override {
        // Without a theme service nothing is requested, and the icon stays as the layout has it.
        if (const Norvex::ServiceRef<IThemeService> themes; themes)
            themes->LoadThemeDataContainer<PastryPassThemeData>(
                Delegate(this, &PastryPassBadgeTweenerThemeBinder::OnLoaded));
    }
    void OnLoaded(PastryPassThemeData *themeData) {
        image.BindSprite(themeData ? themeData->themedIcon.Get() : nullptr);
    }

    ThemedImage image;
};
DESCRIBED_TYPE(PastryPassBadgeTweenerThemeBinder, "Tarrowby.PastryPassBadgeTweenerThemeBinder")

class PastryPassWelcomeEventThemeBinder final : public AbstractThemeBinder<PastryPassThemeData> {
public:
    static constexpr const char *DEFAULT_TITLE_KEY = "battle_pass_title_00";

    static void Describe(TypeDescription<PastryPassWelcomeEventThemeBinder> type) {
        using Self = PastryPassWelcomeEventThemeBinder;
        type.Base<AbstractBindableComponent>().Fields<&Self::themedImage, &Self::title>();
    }

private:
    void BindThemeData(PastryPassThemeData *themeData) override {
        themedImage.BindSprite(themeData ? themeData->welcomeEventBanner.Get() : nullptr);
        // Both branches give a key, not finished text, so the result goes through the translation
        // either way. Unlike the badge's image, title isn't checked and must be set in the layout.
        title->SetText(
            Norvex::Services::Translation()->Translate(themeData ? themeData->eventTitle : DEFAULT_TITLE_KEY));
    }

    ThemedImage themedImage;
    Ref<Label> title;
};
DESCRIBED_TYPE(PastryPassWelcomeEventThemeBinder, "Tarrowby.PastryPassWelcomeEventThemeBinder")

}
