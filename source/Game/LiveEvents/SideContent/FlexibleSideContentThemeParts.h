#pragma once

#include "Game/Cards/PrePostLevelPopupsBanners.h"
#include "Game/LiveEvents/SideContent/FlexibleSideContentGemModel.h"

#include "Engine/UI/Binding/ModelBindableObject.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

// Parts of screens that look as the theme of the side content says, and else as their template does.
namespace Tarrowby {

// An image with the picture that its template gives it. A part remembers it when it is created.
class SideContentImage final : public Target {
public:
    // None is left alone by all of these.
    void Remember(const Ref<Image> &shown);
    void Restore() const;
    // Empty references and missing pictures change nothing.
    void Load(FlexibleSideContentGemModel &model, const WeakReference &picture);

private:
    Ref<Image> image;
    Ref<Sprite> original;
};

// The event's main icon.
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
    // By default the one that the image shows.
    Ref<Sprite> defaultSprite;
};

// The event's title, straight or curved, on its bar.
class FlexibleSideContentTitle final : public Norvex::AbstractModelBindableObject<FlexibleSideContentGemModel> {
public:
    static constexpr std::string_view DEFAULT_FALLBACK_TITLE = "Bake Off";

    void BindModel(Target *model) override;
    void ApplyTheme();
    // The default title.
    void ResetAssets() const;
    void RestoreSprites() const { titleBar.Restore(); }
    void SetCurvedTextActive(bool isActive) const;

    static void Describe(TypeDescription<FlexibleSideContentTitle> type);

protected:
    void OnCreated() override;

private:
    void OnThemeLoaded(const FlexibleSideContentThemeData *theme);
    void ShowTitle(std::string_view text) const;

    // All may be missing.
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
    // What the level asks for. May be missing.
    Ref<LevelGoalsBannerComponent> levelGoalsBanner;

    SideContentImage stripes;
    SideContentImage titleBar;
};

}
