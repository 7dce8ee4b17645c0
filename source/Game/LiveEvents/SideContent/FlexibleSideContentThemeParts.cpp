/*
 * Puts an event's theme on images, icons, titles and the banner before a level, and goes back to
 * their own look if there is no theme. The work takes two steps: the model delivers the theme data
 * to a callback, which then requests the single pictures. SideContentImage pairs an image with its
 * recorded sprite for the title and the banner, so Remember must come before Load and Restore. The
 * main icon keeps a default sprite of its own instead.
 */
#include "Game/LiveEvents/SideContent/FlexibleSideContentThemeParts.h"

#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using Norvex::Services;

// --- Images ---

void SideContentImage::Remember(const Ref<Image> &shown) {
    image = shown;
    // With no image the original is null, and neither Restore nor Load changes anything on screen.
    original = image ? image->Sprite() : nullptr;
}

void SideContentImage::Restore() const {
    if (image && original)
        image->SetSprite(original.Get());
}

void SideContentImage::Load(FlexibleSideContentGemModel &model, const WeakReference &picture) {
    // The present sprite stays until the picture arrives, and for good if the result is null. The
    // callback uses this object, not a copy of it.
    model.LoadThemeAsset<Sprite>(picture, {this, [this](Sprite *sprite) {
                                               if (sprite && image)
                                                   image->SetSprite(sprite);
                                           }});
}

// --- The main icon ---

void FlexibleSideContentMainIcon::OnCreated() {
    AbstractModelBindableObject::OnCreated();
    // A default sprite that is already set takes precedence; only without one does the image's own
    // sprite become the default.
    if (!defaultSprite && mainIconImage)
        defaultSprite = mainIconImage->Sprite();
}

void FlexibleSideContentMainIcon::BindModel(Target *model) {
    // Has to come first, as ApplyTheme works with Model. Binding null brings the default icon
    // back.
    AbstractModelBindableObject::BindModel(model);
    ApplyTheme();
}

void FlexibleSideContentMainIcon::ApplyTheme() {
    if (Model)
        Model->LoadThemeData(Delegate(this, &FlexibleSideContentMainIcon::OnThemeLoaded));
    else
        RestoreDefaultIcon();
}

void FlexibleSideContentMainIcon::OnThemeLoaded(const FlexibleSideContentThemeData *theme) {
    // A theme may come without a main icon, and the model may be gone when it arrives. Both cases
    // end with the default icon.
    if (!theme || theme->mainIcon.IsEmpty() || !Model)
        return RestoreDefaultIcon();
    Model->LoadThemeAsset<Sprite>(theme->mainIcon, {this, [this](Sprite *sprite) {
                                                        if (sprite && mainIconImage)
                                                            mainIconImage->SetSprite(sprite);
                                                    }});
}

void FlexibleSideContentMainIcon::RestoreDefaultIcon() const {
    if (mainIconImage && defaultSprite)
        mainIconImage->SetSprite(defaultSprite.Get());
}

// --- The title ---

void FlexibleSideContentTitle::OnCreated() {
    AbstractModelBindableObject::OnCreated();
    // Until a theme brings its own title, the fallback text is shown in the flat label.
    ResetAssets();
    titleBar.Remember(titleBarImage);
}

// All the labels get the same text, the hidden ones too, so SetCurvedTextActive can switch between
// them without setting it again.
void FlexibleSideContentTitle::ShowTitle(std::string_view text) const {
    for (const Ref<Label> &label : {titleText, titleTextCurved, titleTextCurvedOutline})
        if (label)
            label->SetText(text);
}

void FlexibleSideContentTitle::ResetAssets() const {
    ShowTitle(DEFAULT_FALLBACK_TITLE);
    SetCurvedTextActive(false);
}

// The flat title and the curved one exclude each other: true shows the curved object and hides the
// flat label, false does the reverse.
void FlexibleSideContentTitle::SetCurvedTextActive(bool isActive) const {
    if (titleTextCurvedObject)
        titleTextCurvedObject->SetActive(isActive);
    if (titleText)
        titleText->Host()->SetActive(!isActive);
}

void FlexibleSideContentTitle::BindModel(Target *model) {
    AbstractModelBindableObject::BindModel(model);
    ApplyTheme();
}

void FlexibleSideContentTitle::ApplyTheme() {
    if (!Model)
        return;
    // Clears the look of the event bound before, so that nothing of it remains while the new theme
    // loads or if that theme has no title.
    RestoreSprites();
    ResetAssets();
    Model->LoadThemeData(Delegate(this, &FlexibleSideContentTitle::OnThemeLoaded));
}

void FlexibleSideContentTitle::OnThemeLoaded(const FlexibleSideContentThemeData *theme) {
    if (!theme || !Model) {
        ResetAssets();
        return RestoreSprites();
    }
    titleBar.Load(*Model, theme->titleBarImage);
    // The title needs the key, the flat label and the main material together. If one is missing,
    // the fallback text stays, though the title bar's picture is still loaded.
    if (theme->infoScreenTitleKey.empty() || !titleText || !theme->mainTextMaterial)
        return;
    for (const Ref<Label> &label : {titleText, titleTextCurved})
        if (label)
            label->SetSharedMaterial(theme->mainTextMaterial.Get());
    ShowTitle(Services::Translation()->Translate(theme->infoScreenTitleKey));
    SetCurvedTextActive(theme->shouldCurve);
    // The outline label is left out of the loop above because it has a material and a colour of
    // its own.
    if (theme->secondaryTextMaterial && titleTextCurvedOutline) {
        titleTextCurvedOutline->SetSharedMaterial(theme->secondaryTextMaterial.Get());
        titleTextCurvedOutline->SetColor(theme->titleTextOutlineColor);
    }
}

// --- The banner ---

void FlexibleSideContentPreLevelBanner::OnCreated() {
    PrePostLevelPopupsEventBanner::OnCreated();
    stripes.Remember(stripedBgImage);
    titleBar.Remember(titleBarImage);
}

void FlexibleSideContentPreLevelBanner::Bind() {
    if (FlexibleSideContentGemModel *const model = SideContent())
        if (auto *icon = GetComponentInChildren<FlexibleSideContentMainIcon>(true))
            icon->BindModel(model);
    PrePostLevelPopupsEventBanner::Bind();
    if (levelGoalsBanner)
        levelGoalsBanner->SetupView(false);
    // Requested anew at each Bind, so a banner bound again follows the theme of its present event.
    ApplyTheme();
}

void FlexibleSideContentPreLevelBanner::ApplyTheme() {
    if (FlexibleSideContentGemModel *const model = SideContent())
        model->LoadThemeData(Delegate(this, &FlexibleSideContentPreLevelBanner::OnThemeLoaded));
}

void FlexibleSideContentPreLevelBanner::OnThemeLoaded(const FlexibleSideContentThemeData *theme) {
    FlexibleSideContentGemModel *const model = SideContent();
    // Without a theme or a model, both pictures return to the sprites recorded in OnCreated.
    if (!theme || !model)
        return RestoreOriginalSprites();
    stripes.Load(*model, theme->preLevelStripedBg);
    titleBar.Load(*model, theme->titleBarImage);
}

void FlexibleSideContentPreLevelBanner::RestoreOriginalSprites() const {
    stripes.Restore();
    titleBar.Restore();
}

// --- Descriptions ---

void FlexibleSideContentMainIcon::Describe(TypeDescription<FlexibleSideContentMainIcon> type) {
    // The default sprite is listed too, so it can be set before OnCreated, which then keeps it.
    type.Base<Norvex::AbstractModelBindableObject<>>()
        .Fields<&FlexibleSideContentMainIcon::mainIconImage, &FlexibleSideContentMainIcon::defaultSprite>();
}
void FlexibleSideContentTitle::Describe(TypeDescription<FlexibleSideContentTitle> type) {
    type.Base<Norvex::AbstractModelBindableObject<>>()
        .Fields<&FlexibleSideContentTitle::titleText, &FlexibleSideContentTitle::titleTextCurved,
                &FlexibleSideContentTitle::titleTextCurvedOutline, &FlexibleSideContentTitle::titleTextCurvedObject,
                &FlexibleSideContentTitle::titleBarImage>();
}
void FlexibleSideContentPreLevelBanner::Describe(TypeDescription<FlexibleSideContentPreLevelBanner> type) {
    type.Base<PrePostLevelPopupsEventBanner>()
        .Fields<&FlexibleSideContentPreLevelBanner::stripedBgImage, &FlexibleSideContentPreLevelBanner::titleBarImage,
                &FlexibleSideContentPreLevelBanner::levelGoalsBanner>();
}
DESCRIBED_TYPE(FlexibleSideContentMainIcon, "Tarrowby.FlexibleSideContentMainIcon")
DESCRIBED_TYPE(FlexibleSideContentTitle, "Tarrowby.FlexibleSideContentTitle")
DESCRIBED_TYPE(FlexibleSideContentPreLevelBanner, "Tarrowby.FlexibleSideContentPreLevelBanner")

}
