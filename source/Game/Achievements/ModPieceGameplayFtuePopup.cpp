/*
 * Shows tutorial views by switching canvas groups that are mapped by name. An ordinary popup shows
 * the one view named in its configuration, while the main popup pages through the pieces in the
 * model's order. Setup chooses the first two views, Display shows the first, and each Continue
 * shows the next until none is left and the popup closes. The index and the names of the current,
 * last and next view carry the position between these calls.
 */
#include "Game/Achievements/ModPieceGameplayFtuePopup.h"

#include "Game/Achievements/IFtueModPieceGameplayModel.h"
#include "Game/UI/CanvasViewType.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"

namespace Tarrowby {

void ModPieceGameplayFtuePopup::OnCreated() {
    BasePopup::OnCreated();
    // The names that MainViewAt builds must be among these keys, or EnableTutorialView finds
    // nothing to show.
    canvasGroups = {{START_EVENT, startEventCanvasGroup},
                    {END_EVENT, endEventCanvasGroup},
                    {FORCE_END_EVENT, forceEndEventCanvasGroup},
                    {BEE, beeViewCanvasGroup},
                    {BOMB_BREAKER, bombBreakerViewCanvasGroup},
                    {RAINBOW_CAKE, rainbowCakeViewCanvasGroup},
                    {LINE_BREAKER, lineBreakerViewCanvasGroup},
                    {BEE_MAIN_VIEW, beeMainViewCanvasGroup},
                    {BOMB_BREAKER_MAIN_VIEW, bombBreakerMainViewCanvasGroup},
                    {RAINBOW_CAKE_MAIN_VIEW, rainbowCakeMainViewCanvasGroup},
                    {LINE_BREAKER_MAIN_VIEW, lineBreakerMainViewCanvasGroup}};
}

bool ModPieceGameplayFtuePopup::Setup() {
    const auto *model = FindFirstAchievement<IFtueModPieceGameplayModel>();
    if (!model) {
        Norvex::Services::GetLogger<ModPieceGameplayFtuePopup>().Error("FtueModPieceGameplayModel is null");
        return false;
    }
    // Without mainPopup, the view in ftueType was set by whoever made the configuration.
    if (!Config().mainPopup)
        return true;
    surfacingOrder = model->SurfacingOrderConfig();
    surfacingIndex = 0;
    // The bomb's view always comes second, whichever view is the first.
    nextFtue = BOMB_BREAKER_MAIN_VIEW;
    if (const std::string first = MainViewAt(0); !first.empty()) {
        // The index belongs to nextFtue, not to the view on screen. With three pieces, the first
        // Continue triggers "Next1" and prepares index 2, the second triggers "Next2" and leaves
        // nextFtue empty, and the third closes.
        surfacingIndex = 1;
        Config().ftueType = first;
    }
    return true;
}

// An index past the end or an entry that isn't text gives an empty name, which Continue takes as
// the end.
std::string ModPieceGameplayFtuePopup::MainViewAt(size_t index) const {
    const bool isName = index < surfacingOrder.size() && surfacingOrder[index].IsText();
    return isName ? Convert<std::string>(surfacingOrder[index]).append(MAIN_VIEW) : "";
}

void ModPieceGameplayFtuePopup::Display() {
    HideAllViews();
    lastFtue.clear();
    if (EnableTutorialView(Config().ftueType, true))
        currentFtue = Config().ftueType;
    BasePopup::Display();
}

void ModPieceGameplayFtuePopup::Continue() {
    if (!Config().mainPopup || nextFtue.empty())
        return Close();
    // The animation hides the last view, but a quick tap may come before that.
    DisableLastFtue();
    // Must follow DisableLastFtue, since lastFtue is overwritten here. The view being left stays
    // visible for the animation. If both names are equal, as when the bomb comes first, the view
    // isn't recorded as the last one and so isn't hidden.
    if (EnableTutorialView(nextFtue, true) && nextFtue != currentFtue)
        lastFtue = std::exchange(currentFtue, nextFtue);
    // Uses the index of the view just enabled, so it comes before the increment below.
    GetComponent<Animator>()->SetTrigger("Next" + std::to_string(surfacingIndex));
    nextFtue = surfacingIndex + 1 < surfacingOrder.size() ? MainViewAt(++surfacingIndex) : "";
}

bool ModPieceGameplayFtuePopup::EnableTutorialView(std::string_view name, bool show) {
    const auto found = canvasGroups.find(name);
    if (found == canvasGroups.end())
        return false;
    CanvasGroup &view = *found->second;
    // A transparent group could still catch taps, so input and the host object are switched along
    // with the alpha.
    view.SetAlpha(show ? 1 : 0);
    view.SetInteractable(show);
    view.SetBlocksRaycasts(show);
    view.Host()->SetActive(show);
    return true;
}

void ModPieceGameplayFtuePopup::HideAllViews() {
    for (const auto &[name, view] : canvasGroups)
        EnableTutorialView(name, false);
}

void ModPieceGameplayFtuePopup::OnHideComplete() {
    HideAllViews();
    BasePopup::OnHideComplete();
}

std::shared_ptr<Norvex::PopupConfig> IFtueModPieceGameplayModel::FtuePopup(const std::string &piece) const {
    auto config = std::make_shared<ModPieceGameplayFtuePopupConfig>(piece);
    // Ties the popup to this model by its id.
    config->ID = Id();
    return config;
}

void ModPieceGameplayFtuePopupConfig::Describe(TypeDescription<ModPieceGameplayFtuePopupConfig> type) {
    type.Base<AchievementPopupConfig>()
        .Fields<&ModPieceGameplayFtuePopupConfig::mainPopup, &ModPieceGameplayFtuePopupConfig::ftueType>();
}
void ModPieceGameplayFtuePopup::Describe(TypeDescription<ModPieceGameplayFtuePopup> type) {
    using Self = ModPieceGameplayFtuePopup;
    type.Base<BasePopup>()
        .Fields<&Self::startEventCanvasGroup, &Self::endEventCanvasGroup, &Self::forceEndEventCanvasGroup,
                &Self::beeViewCanvasGroup, &Self::bombBreakerViewCanvasGroup, &Self::rainbowCakeViewCanvasGroup,
                &Self::lineBreakerViewCanvasGroup, &Self::beeMainViewCanvasGroup, &Self::bombBreakerMainViewCanvasGroup,
                &Self::rainbowCakeMainViewCanvasGroup, &Self::lineBreakerMainViewCanvasGroup>()
        .Methods<&Self::Continue, &Self::DisableLastFtue>();
}
DESCRIBED_TYPE(ModPieceGameplayFtuePopupConfig, "Tarrowby.ModPieceGameplayFtuePopupConfig")
DESCRIBED_TYPE(ScriptableModPieceMainPopupConfig, "Tarrowby.ScriptableModPieceMainPopupConfig")
DESCRIBED_TYPE(ModPieceGameplayFtuePopup, "Tarrowby.ModPieceGameplayFtuePopup")

}
