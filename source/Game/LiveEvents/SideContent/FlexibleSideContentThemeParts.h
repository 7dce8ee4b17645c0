#pragma once

#include "Game/Cards/PrePostLevelPopupsBanners.h"
#include "Game/LiveEvents/SideContent/FlexibleSideContentGemModel.h"

#include "Engine/UI/Binding/ModelBindableObject.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

// Parts of screens that take their look from the theme of the side content, or without a theme from their template.
namespace Tarrowby {

// An image that can go back to its template's picture. Remember must be called when the part is created.
class SideContentImage final : public Target {
public:
    // All functions ignore a null image.
    void Remember(const Ref<Image> &shown);
    void Restore() const;
    // Shows the picture once it is loaded. An empty reference or a missing picture changes nothing.
    void Load(FlexibleSideContentGemModel &model, const WeakReference &picture);

private:
    Ref<Image> image;
    Ref<Sprite> original;
};

class FlexibleSideContentMainIcon final : public Norvex::AbstractModelBindableObject<FlexibleSideContentGemModel> {
public:
    void BindModel(Target *model) override;
    void ApplyTheme();
    void RestoreDefaultIcon() const;

    static void Describe(TypeDescription<FlexibleSideContentMainIcon> type);

protected:
    void OnCreated() override;

private:
    void OnThemeLoaded(const FlexibleSideContentThemeData *theme);

    Ref<Image> mainIconImage;
    // The icon while no theme provides one. If unset, the image's original sprite is used.
    Ref<Sprite> defaultSprite;
};

// The event's title, straight or curved, on its bar.
class FlexibleSideContentTitle final : public Norvex::AbstractModelBindableObject<FlexibleSideContentGemModel> {
public:
    static constexpr std::string_view DEFAULT_FALLBACK_TITLE = "Bake Off";

    void BindModel(Target *model) override;
    void ApplyTheme();
    // Shows the default title.
    void ResetAssets() const;
    void RestoreSprites() const { titleBar.Restore(); }
    void SetCurvedTextActive(bool isActive) const;

    static void Describe(TypeDescription<FlexibleSideContentTitle> type);

protected:
    void OnCreated() override;

private:
    void OnThemeLoaded(const FlexibleSideContentThemeData *theme);
    void ShowTitle(std::string_view text) const;

    // Any of these labels and images may be missing.
    Ref<Label> titleText;
    Ref<Label> titleTextCurved;
    Ref<Label> titleTextCurvedOutline;
    Ref<SceneObject> titleTextCurvedObject;
    Ref<Image> titleBarImage;

    SideContentImage titleBar;
};

// The event's banner on the cards before and after a level.
class FlexibleSideContentPreLevelBanner final : public PrePostLevelPopupsEventBanner {
public:
    const Type &EventModelType() const override { return Type::Of<FlexibleSideContentGemModel>(); }
    void Bind() override;
    void ApplyTheme();
    void RestoreOriginalSprites() const;

    static void Describe(TypeDescription<FlexibleSideContentPreLevelBanner> type);

protected:
    void OnCreated() override;

private:
    FlexibleSideContentGemModel *SideContent() const {
        return dynamic_cast<FlexibleSideContentGemModel *>(EventModel());
    }
    void OnThemeLoaded(const FlexibleSideContentThemeData *theme);

    Ref<Image> stripedBgImage;
    Ref<Image> titleBarImage;
    // The goals of the level. May be missing.
    Ref<LevelGoalsBannerComponent> levelGoalsBanner;

    SideContentImage stripes;
    SideContentImage titleBar;
};

}
