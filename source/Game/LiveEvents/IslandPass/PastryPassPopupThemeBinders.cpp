/*
 * Applies one season theme to the end popup, the free rewards and the main popup of the pass. The
 * binders get the theme data, or null, in BindThemeData and write pictures, texts and colours
 * straight into the parts of their layout. Without a theme the end popup shows its usual picture
 * and the main popup goes back to the colours in its default fields, while the free reward rows
 * keep what they have. The titles of both popups come from PassTitle, so they share one fallback
 * key.
 */
#include "Game/Themes/StoreThemeData.h"
#include "Game/Themes/ThemeBinder.h"
#include "Game/Themes/ThemedImage.h"

#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/GraphicEffects.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

// These binders show the pass's popups in the season's theme.
namespace Tarrowby {

using namespace Norvex;

// Null selects the fallback key. The end popup also passes null on purpose when a theme exists but
// shouldn't give the title.
static std::string PassTitle(const PastryPassThemeData *theme) {
    return Services::Translation()->Translate(theme ? theme->eventTitle : "battle_pass_title_00");
}

// Replaces the usual picture by the season's own, if there is one.
class PastryPassEndPopupThemeBinder final : public AbstractThemeBinder<PastryPassThemeData> {
    using Self = PastryPassEndPopupThemeBinder;

public:
    static void Describe(TypeDescription<Self> type) {
        type.Base<AbstractBindableComponent>()
            .Fields<&Self::themeUiContainer, &Self::defaultUiContainer, &Self::titleText>();
    }

private:
    void BindThemeData(PastryPassThemeData *themeData) override {
        // A theme may come without a picture for this popup. It then counts as no theme at all
        // here: the title falls back together with the picture, so that a season's title doesn't
        // stand over the usual picture.
        SceneObject *picture = themeData ? themeData->endPopupUI.Get() : nullptr;
        titleText->SetText(PassTitle(picture ? themeData : nullptr));
        // The copy from an earlier bind has to go first, or a second theme would add its picture
        // beside the old one. At the first bind shown is still empty.
        Destroy(shown.Get());
        if (picture)
            shown = Instantiate(picture, themeUiContainer.Get());
        // Exactly one of the two pictures is meant to be visible after a bind.
        defaultUiContainer->SetActive(!picture);
    }

    Ref<Transform> themeUiContainer;
    Ref<SceneObject> defaultUiContainer;
    Ref<Label> titleText;
    Ref<SceneObject> shown;
};
DESCRIBED_TYPE(PastryPassEndPopupThemeBinder, "Tarrowby.PastryPassEndPopupThemeBinder")

// Colours the free side of a row. Rows are created while the popup is open, so each loads the theme at its creation,
// not only in Bind().
class PastryPassFreeRewardThemeBinder final : public AbstractThemeBinder<PastryPassThemeData> {
    using Self = PastryPassFreeRewardThemeBinder;

public:
    static void Describe(TypeDescription<Self> type) {
        type.Base<AbstractBindableComponent>().Fields<&Self::backgroundGradient>();
    }

protected:
    void OnCreated() override {
        AbstractThemeBinder::OnCreated();
        // The same method receives this load and the base class's binding, so it can run more than
        // once for a row. That does no harm, since it only sets the colours again.
        if (themeService)
            themeService->LoadThemeDataContainer(Delegate(this, &Self::BindThemeData));
    }

private:
    // Without a theme the colours stay.
    void BindThemeData(PastryPassThemeData *themeData) override {
        if (themeData && backgroundGradient)
            backgroundGradient->SetColors(themeData->freeRewardElement_1, themeData->freeRewardElement_2);
    }

    Ref<TwoColorGradient> backgroundGradient;
};
DESCRIBED_TYPE(PastryPassFreeRewardThemeBinder, "Tarrowby.PastryPassFreeRewardThemeBinder")

class PastryPassPopupThemeBinder final : public AbstractThemeBinder<PastryPassThemeData> {
    using Self = PastryPassPopupThemeBinder;

public:
    static void Describe(TypeDescription<Self> type);

private:
    void BindThemeData(PastryPassThemeData *themeData) override;

    ThemedImage themedIcon;
    Ref<Label> title, infoScreenTitleText;
    Ref<Image> progressBarBackingLight, progressBarBackingDark;
    Ref<TwoColorGradient> backgroundGradient, scrollContainerTopperLeft, scrollContainerTopperRight;
    Ref<Label> scrollContainerTopperText;
    ThemedImage topSectionBackground1, topSectionBackground2;
    Ref<Image> scrollContainerTexture;

    // The colours without a theme.
    Color progressBarBackingLight_default, progressBarBackingDark_default;
    // A gradient needs two stored colours, in the order in which SetColors takes them.
    Color backgroundGradient1_default, backgroundGradient2_default;
    Color scrollContainerTopperLeft1_default, scrollContainerTopperLeft2_default;
    Color scrollContainerTopperRight1_default, scrollContainerTopperRight2_default;
    Color scrollContainerTopperTextColor_default = Color::White;
};

// Parts that a layout doesn't have are null.
void PastryPassPopupThemeBinder::BindThemeData(PastryPassThemeData *themeData) {
    const auto bind = [](ThemedImage &image, Sprite *sprite) {
        if (image.GetImage())
            image.BindSprite(sprite);
    };
    // The colour is named by a pointer to a member of the theme, which is followed only when there
    // is a theme. So a call can name its theme colour even while themeData is null.
    const auto colour = [&](const Ref<Image> &image, Color PastryPassThemeData::*themed, const Color &usual) {
        if (image)
            image->SetColor(themeData ? themeData->*themed : usual);
    };
    const auto colours = [&](const Ref<TwoColorGradient> &gradient, Color PastryPassThemeData::*first,
                             Color PastryPassThemeData::*second, const Color &usualFirst, const Color &usualSecond) {
        if (gradient)
            gradient->SetColors(themeData ? themeData->*first : usualFirst,
                                themeData ? themeData->*second : usualSecond);
    };
    using Theme = PastryPassThemeData;

    bind(themedIcon, themeData ? themeData->themedIcon.Get() : nullptr);
    for (const Ref<Label> &label : {title, infoScreenTitleText})
        if (label)
            label->SetText(PassTitle(themeData));
    colour(progressBarBackingLight, &Theme::progressBarBackingLight, progressBarBackingLight_default);
    colour(progressBarBackingDark, &Theme::progressBarBackingDark, progressBarBackingDark_default);
    colours(backgroundGradient, &Theme::mainPopupBackground1, &Theme::mainPopupBackground2, backgroundGradient1_default,
            backgroundGradient2_default);
    colours(scrollContainerTopperLeft, &Theme::scrollBarTopperLeft1, &Theme::scrollBarTopperLeft2,
            scrollContainerTopperLeft1_default, scrollContainerTopperLeft2_default);
    colours(scrollContainerTopperRight, &Theme::scrollBarTopperRight1, &Theme::scrollBarTopperRight2,
            scrollContainerTopperRight1_default, scrollContainerTopperRight2_default);
    if (scrollContainerTopperText)
        scrollContainerTopperText->SetColor(themeData ? themeData->scrollBarTopperTextColor
                                                      : scrollContainerTopperTextColor_default);
    // The theme has one sprite for the top section, which both images share.
    bind(topSectionBackground1, themeData ? themeData->topSectionBackground.Get() : nullptr);
    bind(topSectionBackground2, themeData ? themeData->topSectionBackground.Get() : nullptr);
    // This return ends the method for layouts without the texture, so steps for other parts belong
    // above it.
    if (!scrollContainerTexture)
        return;
    Sprite *texture = themeData ? themeData->scrollContainerSprite.Get() : nullptr;
    // Unlike the coloured parts, the texture has no usual look to return to: its object is
    // switched off without a themed sprite, and on again once a theme brings one.
    scrollContainerTexture->Host()->SetActive(texture);
    if (texture) {
        scrollContainerTexture->SetSprite(texture);
        // themeData can't be null here, since texture was taken from it.
        scrollContainerTexture->SetColor(themeData->scrollContainerSpriteColor);
    }
}

// The default colours are described along with the parts, so a new part with a usual colour needs
// an entry for both.
void PastryPassPopupThemeBinder::Describe(TypeDescription<Self> type) {
    type.Base<AbstractBindableComponent>()
        .Fields<&Self::themedIcon, &Self::title, &Self::infoScreenTitleText, &Self::progressBarBackingLight,
                &Self::progressBarBackingDark, &Self::backgroundGradient, &Self::scrollContainerTopperLeft,
                &Self::scrollContainerTopperRight, &Self::scrollContainerTopperText, &Self::topSectionBackground1,
                &Self::topSectionBackground2, &Self::scrollContainerTexture, &Self::progressBarBackingLight_default,
                &Self::progressBarBackingDark_default, &Self::backgroundGradient1_default,
                &Self::backgroundGradient2_default, &Self::scrollContainerTopperLeft1_default,
                &Self::scrollContainerTopperLeft2_default, &Self::scrollContainerTopperRight1_default,
                &Self::scrollContainerTopperRight2_default, &Self::scrollContainerTopperTextColor_default>();
}
DESCRIBED_TYPE(PastryPassPopupThemeBinder, "Tarrowby.PastryPassPopupThemeBinder")

}
