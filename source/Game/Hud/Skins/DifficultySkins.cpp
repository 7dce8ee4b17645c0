/*
 * Recolours parts of the screen to match the difficulty of a level. A bound skin passes the
 * current difficulty to its RefreshOnBind, which looks up the options for the current world and
 * applies the part it is responsible for; a world change runs the same path again. Whatever has no
 * entry in the configuration keeps its look. The updater at the end drives a list of such skins by
 * binding them repeatedly, so Bind has to be cheap to repeat and must not pile up handlers.
 */
#include "Game/Hud/Skins/DifficultySkins.h"

#include "Game/Configuration/DifficultyMappingConfig.h"
#include "Game/Events/MapEvents.h"
#include "Game/Levels/AssetServiceExtensions.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Levels/LevelIcons.h"
#include "Game/Player/ILevelProgression.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/GraphicEffects.h"
#include "Hostside/Drawing/SpriteRenderer.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

// Shared by the gradient skin and both gradients of the play button. The caller checks that the
// gradient exists.
static void Shade(TwoColorGradient &gradient, const UIDifficultyColorOptions::GradientColors &colors) {
    gradient.SetColors(colors.Color1, colors.Color2);
}

// --- The skins ---

void BaseUIDifficultySkinComponent::Bind() {
    // Removes the handler of an earlier Bind, as the updater may bind a skin many times. The
    // qualified call skips overrides on purpose: a subclass may tear down more in its own Unbind,
    // which must not happen on each Bind.
    BaseUIDifficultySkinComponent::Unbind();
    handlers.Add<WorldTypeChanged>(this, &BaseUIDifficultySkinComponent::Refresh);
    Refresh();
}

void BaseUIDifficultySkinComponent::Unbind() { handlers.Remove(); }

// Reads the difficulty anew each time, so a world change also picks up a level chosen since Bind.
void BaseUIDifficultySkinComponent::Refresh() { RefreshOnBind(ServiceRef<ILevelDataPayload>()->DifficultyIndicator()); }

// The world is read on each call, so one difficulty can give different colours after a world
// change.
const UIDifficultyColorOptions *BaseUIDifficultySkinComponent::TryGetCurrentWorldTypeColorOptions(int32_t difficulty) {
    const int32_t world = ServiceRef<ILevelProgressionManager>()->Type();
    return Services::Config()->Get<UIDifficultySkinConfig>()->GetColorOptions(world, difficulty);
}

// Empty in two cases: the world has no options for this difficulty, or the options have no colour
// for this element. Callers treat both alike and change nothing.
std::optional<Color> BaseUIDifficultySkinComponent::TryGetColor(int32_t difficulty, ColorUI element) {
    const UIDifficultyColorOptions *options = TryGetCurrentWorldTypeColorOptions(difficulty);
    return options ? options->TryGetColor(element) : std::nullopt;
}

void ColorDifficultySkinComponent::RefreshOnBind(int32_t currentDifficultyIndicator) {
    // Needs both a colour and a renderer; if either is missing, the old colour stays.
    if (const auto color = TryGetColor(currentDifficultyIndicator, colorUI); color && spriteRenderer)
        spriteRenderer->SetColor(*color);
}

// The same rule for an image on a canvas. Level backgrounds inherit this and use it when no event
// replaces them.
void ColorUIDifficultySkinComponent::RefreshOnBind(int32_t currentDifficultyIndicator) {
    if (const auto color = TryGetColor(currentDifficultyIndicator, colorUI); color && image)
        image->SetColor(*color);
}

void GradientUIDifficultySkinComponent::RefreshOnBind(int32_t currentDifficultyIndicator) {
    // Unlike the single colours, the gradient is not chosen by element: every skin of this type
    // takes the default pair of the options.
    if (const auto *options = TryGetCurrentWorldTypeColorOptions(currentDifficultyIndicator); options && gradient)
        Shade(*gradient, options->defaultGradientColors);
}

void TextUIDifficultySkinComponent::RefreshOnBind(int32_t currentDifficultyIndicator) {
    const UIDifficultyColorOptions *options = TryGetCurrentWorldTypeColorOptions(currentDifficultyIndicator);
    if (!options || !text)
        return;
    // Colour and material are independent of each other. A text may take either, both or none, and
    // a missing colour does not keep the material from being set.
    if (const auto color = options->TryGetColor(textColorUi); color && colorText)
        text->SetColor(*color);
    if (useTitleMaterial)
        text->SetSharedMaterial(options->titleMaterial.Get());
}

void PlayButtonUIDifficultySkinComponent::RefreshOnBind(int32_t currentDifficultyIndicator) {
    // The difficulty that was passed in counts only in this case; otherwise that of the next
    // unlocked level is used.
    if (!loadLevelDefinition)
        return Wear(currentDifficultyIndicator);
    const ServiceRef<ILevelProgressionManager> world;
    const int32_t number = world->UnlockedLevel();
    // The level number is captured by value, so the result belongs to the level that was requested
    // even if another is unlocked during the load.
    const auto wear = [this, number](const Ref<LevelDefinition> &level) {
        // Without a level, its own indicator counts as 0, and the mapping still decides by the
        // level number.
        const int32_t own = level ? level->modelPrototype.difficultyIndicator : 0;
        Wear(DifficultyMappingConfig::LevelDifficultyIndicator(own, number));
    };
    // The button keeps its present look until the definition arrives.
    AssetServiceExtensions::LoadLevelDefinition<LevelDefinition>(world->GetLevelBundleMapping(number))
        ->WithValue({this, wear});
}

// The world is looked up here, so after a load the colours are those of the world at that moment.
void PlayButtonUIDifficultySkinComponent::Wear(int32_t difficulty) const {
    if (const UIDifficultyColorOptions *options = TryGetCurrentWorldTypeColorOptions(difficulty))
        ApplyColorOptions(*options);
}

void PlayButtonUIDifficultySkinComponent::ApplyColorOptions(const UIDifficultyColorOptions &colorOptions) const {
    // The frame's gradient stands for the whole button: if it is set, the other gradient and both
    // images must be set too, as they are used without a check.
    if (!frameuiGradient)
        return;
    Shade(*frameuiGradient, colorOptions.playButtonFrameGradientColors);
    playButtonFrameImage->SetSharedMaterial(colorOptions.playButtonFrameMaterial.Get());
    playButtonFrameImage->SetSprite(colorOptions.playButtonFrameSprite.Get());
    Shade(*centeruiGradient, colorOptions.playButtonCenterGradientColors);
    playButtonCenterImage->SetSharedMaterial(colorOptions.playButtonCenterMaterial.Get());
    playButtonCenterImage->SetSprite(colorOptions.playButtonCenterSprite.Get());
}

// --- The updater ---

void UIDifficultySkinUpdater::OnEnabled() {
    // Without the flag, enabling the object does not bind its skins; a caller then has to use
    // ColorUi or start the routine itself.
    if (isAnimated)
        StartUiSkinColorRoutine();
}

void UIDifficultySkinUpdater::StartUiSkinColorRoutine() {
    // Ends a routine that still runs, so that a restart gets the full time and two never run side
    // by side.
    StopUiSkinColorRoutine();
    routine = StartRoutine(ColorForAWhile());
}

Routine UIDifficultySkinUpdater::ColorForAWhile() {
    // The time of a frame is added before colouring. With timeToLoop at 0.1 and frames of 0.04
    // seconds, the sum goes 0.04, 0.08, 0.12, which makes three passes. A time of 0 or less makes
    // none.
    for (float elapsedTime = 0; elapsedTime < timeToLoop;) {
        elapsedTime += FrameTime::Delta();
        ColorUi();
        // Waiting a frame between passes lets animations write their colours, which the next pass
        // then covers again.
        co_await NextFrame();
    }
}

void UIDifficultySkinUpdater::ColorUi() const {
    // Calls Bind and not just a refresh, so the skins also listen for world changes after the
    // routine has ended. The list must have no empty entries.
    for (const Ref<BaseUIDifficultySkinComponent> &skin : uiDifficultySkins)
        skin->Bind();
}

void UIDifficultySkinUpdater::SetupDifficultyBanner() const {
    // A difficulty of 0 is an ordinary level and gets no banner, and neither does any level in the
    // BISCANE_WALK world.
    const bool isShown = ServiceRef<ILevelProgressionManager>()->Type() != WorldType::BISCANE_WALK &&
                         ServiceRef<ILevelDataPayload>()->DifficultyIndicator() > 0;
    // The banner and the icon are both optional and are switched separately.
    if (difficultyObj)
        difficultyObj->SetActive(isShown);
    if (!difficultyIcon)
        return;
    difficultyIcon->Host()->SetActive(isShown);
    // Must come before the label, which takes its text from the icon. It also runs while the icon
    // is hidden.
    difficultyIcon->Bind();
    if (difficultyLevelLabel)
        difficultyLevelLabel->SetText(difficultyIcon->LevelDifficultyText());
}

// --- Descriptions ---

void BaseUIDifficultySkinComponent::Describe(TypeDescription<BaseUIDifficultySkinComponent> type) {
    type.Base<AbstractBindableComponent>();
}
void ColorDifficultySkinComponent::Describe(TypeDescription<ColorDifficultySkinComponent> type) {
    type.Base<BaseUIDifficultySkinComponent>()
        .Fields<&ColorDifficultySkinComponent::spriteRenderer, &ColorDifficultySkinComponent::colorUI>();
}
DESCRIBED_TYPE(ColorDifficultySkinComponent, "Tarrowby.UI.Components.ColorDifficultySkinComponent")
void ColorUIDifficultySkinComponent::Describe(TypeDescription<ColorUIDifficultySkinComponent> type) {
    // Types that derive from this one get the image and the colour element through Base, and list
    // only their own fields.
    type.Base<BaseUIDifficultySkinComponent>()
        .Fields<&ColorUIDifficultySkinComponent::image, &ColorUIDifficultySkinComponent::colorUI>();
}
DESCRIBED_TYPE(ColorUIDifficultySkinComponent, "Tarrowby.UI.Components.ColorUIDifficultySkinComponent")
void GradientUIDifficultySkinComponent::Describe(TypeDescription<GradientUIDifficultySkinComponent> type) {
    type.Base<BaseUIDifficultySkinComponent>().Fields<&GradientUIDifficultySkinComponent::gradient>();
}
DESCRIBED_TYPE(GradientUIDifficultySkinComponent, "Tarrowby.UI.Components.GradientUIDifficultySkinComponent")
void TextUIDifficultySkinComponent::Describe(TypeDescription<TextUIDifficultySkinComponent> type) {
    type.Base<BaseUIDifficultySkinComponent>()
        .Fields<&TextUIDifficultySkinComponent::text, &TextUIDifficultySkinComponent::textColorUi,
                &TextUIDifficultySkinComponent::colorText, &TextUIDifficultySkinComponent::useTitleMaterial>();
}
DESCRIBED_TYPE(TextUIDifficultySkinComponent, "Tarrowby.UI.Components.TextUIDifficultySkinComponent")
void PlayButtonUIDifficultySkinComponent::Describe(TypeDescription<PlayButtonUIDifficultySkinComponent> type) {
    using Self = PlayButtonUIDifficultySkinComponent;
    type.Base<BaseUIDifficultySkinComponent>()
        .Fields<&Self::frameuiGradient, &Self::centeruiGradient, &Self::playButtonFrameImage,
                &Self::playButtonCenterImage, &Self::loadLevelDefinition>();
}
DESCRIBED_TYPE(PlayButtonUIDifficultySkinComponent, "Tarrowby.UI.Components.PlayButtonUIDifficultySkinComponent")
void UIDifficultySkinUpdater::Describe(TypeDescription<UIDifficultySkinUpdater> type) {
    // The running routine is left out, as it is state and not a setting.
    type.Base<Component>()
        .Fields<&UIDifficultySkinUpdater::isAnimated, &UIDifficultySkinUpdater::timeToLoop,
                &UIDifficultySkinUpdater::uiDifficultySkins, &UIDifficultySkinUpdater::difficultyObj,
                &UIDifficultySkinUpdater::difficultyIcon, &UIDifficultySkinUpdater::difficultyLevelLabel>();
}
DESCRIBED_TYPE(UIDifficultySkinUpdater, "Tarrowby.UI.Components.UIDifficultySkinUpdater")

}
