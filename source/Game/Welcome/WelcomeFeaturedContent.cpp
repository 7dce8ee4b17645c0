/*
 * Holds the banners of the welcome screen that aren't tied to an event, and a component that opens
 * an explaining popup. For the tip and generic banners, Setup takes a layout, and Bind reads it
 * back by class to fill labels and images. The theme banner gets its content from the theme
 * service instead, possibly after Bind has returned, and the booster banner from fields of its own
 * template. Depending on the banner, a tap may switch the world, or close the current popup and
 * ask for the next level.
 */
#include "Game/Flow/RequestPlayLevelPopupComponent.h"
#include "Game/Map/Worlds/IIslandManager.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/LevelUtil.h"
#include "Game/Player/User.h"
#include "Game/Themes/IThemeService.h"
#include "Game/Themes/MapThemeData.h"
#include "Game/UI/Text/LabelTextUtility.h"
#include "Game/Welcome/WelcomeItems.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// --- Banners that belong to no event ---

class WelcomeFeaturedGameTip final : public WelcomeFeaturedItem {
    using Self = WelcomeFeaturedGameTip;

public:
    void Setup(WelcomeFeaturedItemLayout &layout) override {
        // The layout has to be of the class that Bind asks for through LayoutAs.
        WelcomeFeaturedItem::Setup(RequireLayout<WelcomeFeaturedGameTipItemLayout>(layout));
        RestoreLook({backgroundImage.Get(), featuredImage.Get()}, {description.Get()});
    }
    void Bind() override {
        const auto *tip = LayoutAs<WelcomeFeaturedGameTipItemLayout>();
        // Without a tip layout the banner stays as Setup left it.
        if (!tip)
            return;
        LabelTextUtility::SetKey(description, tip->textBodyKey);
        ShowSprite(backgroundImage, tip->backgroundImage, false);
        ShowSpriteOrNothing(featuredImage, tip->tipImage);
    }

    static void Describe(TypeDescription<Self> type) {
        type.Base<WelcomeFeaturedItem>().Fields<&Self::description, &Self::backgroundImage, &Self::featuredImage>();
    }

private:
    Ref<Label> description;
    Ref<Image> backgroundImage;
    Ref<Image> featuredImage;
};
DESCRIBED_TYPE(WelcomeFeaturedGameTip, "Tarrowby.WelcomeFeaturedGameTip")

class WelcomeFeaturedGeneric : public WelcomeFeaturedItem {
    using Self = WelcomeFeaturedGeneric;

public:
    void Setup(WelcomeFeaturedItemLayout &layout) override {
        WelcomeFeaturedItem::Setup(RequireLayout<WelcomeFeaturedGenericItemLayout>(layout));
        RestoreLook({backgroundImage.Get(), foregroundImage.Get()}, {title.Get(), description.Get()});
    }
    void Bind() override {
        // The four methods below use Layout() unchecked, so they rely on this test. An override of
        // Bind that calls them directly needs a test of its own.
        if (!Layout())
            return;
        BindBackgroundImage();
        BindForegroundImage();
        BindTitleText();
        BindDescriptionText();
    }

    static void Describe(TypeDescription<Self> type) {
        type.Base<WelcomeFeaturedItem>()
            .Fields<&Self::title, &Self::description, &Self::backgroundImage, &Self::foregroundImage>();
    }

protected:
    // Each part has its own virtual method, so a subclass can change one and keep the others.
    virtual void BindBackgroundImage() { ShowSpriteOrNothing(backgroundImage, Layout()->backgroundImage); }
    virtual void BindForegroundImage() { ShowSpriteOrNothing(foregroundImage, Layout()->foregroundImage); }
    virtual void BindTitleText() { LabelTextUtility::SetKey(title, Layout()->titleTextKey); }
    virtual void BindDescriptionText() { LabelTextUtility::SetKey(description, Layout()->descriptionTextKey); }

private:
    const WelcomeFeaturedGenericItemLayout *Layout() const { return LayoutAs<WelcomeFeaturedGenericItemLayout>(); }

    Ref<Label> title;
    Ref<Label> description;
    Ref<Image> backgroundImage;
    Ref<Image> foregroundImage;
};
DESCRIBED_TYPE(WelcomeFeaturedGeneric, "Tarrowby.WelcomeFeaturedGeneric")

// Leads a player who is through all levels to the endless run.
class WelcomeFeaturedRainbowRun final : public WelcomeFeaturedGeneric {
public:
    void Bind() override {
        WelcomeFeaturedGeneric::Bind();
        // Set even when the base's Bind returns early for want of a layout. OnPointerClick goes by
        // this value, so it acts on the world as it was at the last Bind.
        isRainbowRun = CurrentWorld::Type() == WorldType::RAINBOW_RUN;
    }
    void OnPointerClick(PointerEvent &) override {
        // For a player who is in the endless run already, a tap does nothing.
        if (!isRainbowRun)
            ServiceRef<User>()->GetComponent<ILevelProgressionManager>()->SwitchModel(WorldType::RAINBOW_RUN, false,
                                                                                      true);
    }

    static void Describe(TypeDescription<WelcomeFeaturedRainbowRun> type) { type.Base<WelcomeFeaturedGeneric>(); }

private:
    // False until the first Bind.
    bool isRainbowRun = false;
};
DESCRIBED_TYPE(WelcomeFeaturedRainbowRun, "Tarrowby.WelcomeFeaturedRainbowRun")

// Greets the player with the season's theme, and leads to the next level.
class WelcomeFeaturedTheme final : public WelcomeFeaturedItem {
    using Self = WelcomeFeaturedTheme;

public:
    void Bind() override {
        // Theme data from an earlier Bind is shown at once, without another load.
        if (themeData)
            return ShowTheme();
        themes->LoadThemeDataContainer<WelcomeScreenThemeData>({this, [this](WelcomeScreenThemeData *container) {
                                                                    // Stored first, since ShowTheme reads the field. If
                                                                    // the container is null, ShowTheme changes nothing,
                                                                    // and the next Bind asks the service again.
                                                                    themeData = container;
                                                                    ShowTheme();
                                                                }});
    }
    void OnPointerClick(PointerEvent &) override {
        // Closed before the request, so that the popup closed here can't be one that the request
        // opens.
        if (AbstractPopup *popup = Services::Popup()->CurrentPopup())
            popup->Close();
        if (requestPlayLevelPopupComponent)
            requestPlayLevelPopupComponent->RequestPlayLevelPopup();
    }

    static void Describe(TypeDescription<Self> type) {
        type.Base<WelcomeFeaturedItem>()
            .Fields<&Self::titleText, &Self::bodyText, &Self::featuredImage, &Self::requestPlayLevelPopupComponent>();
    }

protected:
    void OnCreated() override {
        WelcomeFeaturedItem::OnCreated();
        // Only forgets the data: what the banner shows stays until a later Bind, which finds the
        // field null and loads the theme data again.
        themes->OnThemeDataChanged.Add({this, [this](bool) { themeData = nullptr; }});
    }

private:
    void ShowTheme() {
        if (!themeData)
            return;
        LabelTextUtility::SetKey(titleText, themeData->FeaturedTitleTextKey);
        LabelTextUtility::SetKey(bodyText, themeData->FeaturedBodyTextKey);
        if (featuredImage)
            featuredImage->SetSprite(themeData->FeaturedSprite.Get());
    }

    Ref<Label> titleText;
    Ref<Label> bodyText;
    Ref<Image> featuredImage;
    Ref<RequestPlayLevelPopupComponent> requestPlayLevelPopupComponent;

    ServiceRef<IThemeService> themes;
    // Kept until the season changes.
    Ref<WelcomeScreenThemeData> themeData;
};
DESCRIBED_TYPE(WelcomeFeaturedTheme, "Tarrowby.WelcomeFeaturedTheme")

// The banner about boosters. Its picture changes once the player has come to levels whose breakers can be tapped.
class UseBoostersWelcomeFeatureItem final : public WelcomeFeaturedItem {
    using Self = UseBoostersWelcomeFeatureItem;

public:
    void Bind() override {
        // Chosen anew at each Bind, so a player who reaches the new gameplay while the banner is
        // bound sees the other picture only after the next Bind.
        ShowSpriteOrNothing(foregroundImage,
                            LevelUtil::IsInLevelNewGameplay() ? newForegroundSpriteKey : foregroundSpriteKey);
        // The keys come from the component's own described fields, so this Bind needs no layout.
        LabelTextUtility::SetKey(title, titleTextKey);
        LabelTextUtility::SetKey(description, descriptionTextKey);
    }

    static void Describe(TypeDescription<Self> type) {
        type.Base<WelcomeFeaturedItem>()
            .Fields<&Self::title, &Self::description, &Self::foregroundImage, &Self::titleTextKey,
                    &Self::descriptionTextKey, &Self::foregroundSpriteKey, &Self::newForegroundSpriteKey>();
    }

private:
    Ref<Label> title;
    Ref<Label> description;
    Ref<Image> foregroundImage;
    std::string titleTextKey;
    std::string descriptionTextKey;
    std::string foregroundSpriteKey;
    std::string newForegroundSpriteKey;
};
DESCRIBED_TYPE(UseBoostersWelcomeFeatureItem, "Tarrowby.UseBoostersWelcomeFeatureItem")

// Lets a button on a banner open a popup that explains it, over the welcome screen.
class WelcomeFeaturedInfo final : public AbstractBindableComponent {
public:
    // The popup is opened from the cached config, so each call passes the same object.
    void ShowInfoOverlay() { Services::Popup()->DisplayImmediate(InfoPopupConfig()); }
    // There is nothing to fill or release here, as the popup is asked for only in ShowInfoOverlay.
    void Bind() override {}
    void Unbind() override {}

    static void Describe(TypeDescription<WelcomeFeaturedInfo> type) {
        type.Base<AbstractBindableComponent>()
            .Fields<&WelcomeFeaturedInfo::canvasViewType>()
            .Methods<&WelcomeFeaturedInfo::ShowInfoOverlay>();
    }

private:
    // Made at the first call, and the same from then on.
    const std::shared_ptr<GenericPopupConfig> &InfoPopupConfig() {
        // canvasViewType is read just this once. A change to it after the first call has no effect
        // on the config's type.
        if (!infoPopupConfig) {
            infoPopupConfig = std::make_shared<GenericPopupConfig>();
            infoPopupConfig->type = canvasViewType;
            infoPopupConfig->useOverlay = true;
            infoPopupConfig->useSnapshotBackground = true;
        }
        return infoPopupConfig;
    }

    int32_t canvasViewType = 0;
    std::shared_ptr<GenericPopupConfig> infoPopupConfig;
};
DESCRIBED_TYPE(WelcomeFeaturedInfo, "Tarrowby.WelcomeFeaturedInfo")

}
