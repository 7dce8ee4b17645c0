/*
 * Leads through three steps on the leagues' tab, RIBBONS, ADVANCEMENT and BENEFITS, under one
 * scrim that stays up from the first step to the last. Each step has an object to show and a kind,
 * which is the key to the list of images cut out of the scrim. ShowFTUE and HideCurrentFTUE add
 * and remove these cutouts in pairs, so a list has to stay intact while its step is showing.
 * Progress is stored only after the last step; until then CanShowFTUE keeps allowing the guide.
 */
#include "Game/Teams/Guides/TeamsLeaguesFTUEUiController.h"

#include "Game/Configuration/ClubsConfig.h"
#include "Game/Configuration/LeaguesConfig.h"
#include "Game/Leagues/ILeaguesModel.h"
#include "Game/Player/User.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

static const LeaguesConfig &ConfigOfLeagues() { return *Services::Config()->Get<LeaguesConfig>(); }

bool TeamsLeaguesFTUEUiController::IsFTUERequestValid(const Teams &teamsState, const ClubsConfig &clubConfig,
                                                      const LeaguesConfig &leaguesConfig, int32_t process) {
    // Both teams and leagues must be enabled, but the level needed is that of the teams. An
    // edition counts as new while the stored number is below the configured one: 1 against 2
    // passes, 2 against 2 doesn't.
    return !clubConfig.comingSoon && clubConfig.Enabled() && leaguesConfig.enabled &&
           ServiceRef<User>()->UnlockedLevel() >= clubConfig.minLevel &&
           teamsState.FTUELeaguesRequestTrackNumber() < leaguesConfig.ftueLeaguesRequestTrackNumber &&
           process >= teamsState.FTUELeaguesProcessTrackNumber();
}

void TeamsLeaguesFTUEUiController::OnCreated() {
    AbstractBindableComponent::OnCreated();
    if (!clubsBindable)
        clubsBindable = GetComponent<ClubsBindable>();
    // Ties each step to its object, its box and its kind. It has to be filled before the handlers
    // are added, because CanShowFTUE finds no step in an empty map.
    sceneObjectAccessor = {{RIBBONS, {ribbonsFTUEObject, ribbonFTUEBoxImage, IMG_RIBBON}},
                           {ADVANCEMENT, {advancementFTUEObject, advancementFTUEBoxImage, IMG_ADVANCEMENT}},
                           {BENEFITS, {benefitsFTUEObject, benefitsFTUEBoxImage, IMG_BENEFIT}}};
    clubsBindable->OnAboutToShowLeagues.Add(Delegate(this, &TeamsLeaguesFTUEUiController::OnAboutToShowLeagues));
    clubsBindable->OnShowLeagues.Add(Delegate(this, &TeamsLeaguesFTUEUiController::OnShowLeagues));
}

void TeamsLeaguesFTUEUiController::OnAboutToShowLeagues() {
    // Uses the same check as TryShowFTUE, so the example teams are switched on just when the guide
    // can start, and off otherwise.
    if (ILeaguesModel *leagues = ClubsBindable::LeaguesModel())
        leagues->ShowExampleTeams(CanShowFTUE(RIBBONS));
}

bool TeamsLeaguesFTUEUiController::CanShowFTUE(TeamsLeaguesFTUEType type) const {
    const Teams *teams = clubsBindable->TeamsState();
    // NONE isn't in the map and gives false. All steps are checked against stage 0, as this guide
    // stores no stage in between.
    return teams && sceneObjectAccessor.contains(type) &&
           IsFTUERequestValid(*teams, ClubsBindable::Config(), ConfigOfLeagues(), PROCESS_POPUP);
}

void TeamsLeaguesFTUEUiController::TryShowFTUE(TeamsLeaguesFTUEType type) {
    if (CanShowFTUE(type))
        ShowFTUE(type);
}

void TeamsLeaguesFTUEUiController::ShowFTUE(TeamsLeaguesFTUEType type) {
    if (currentStep != NONE)
        HideCurrentFTUE();
    currentStep = type;
    continueOverlayButton->Host()->SetActive(true);
    continueOverlayButton->Clicked.Add(Delegate(this, &TeamsLeaguesFTUEUiController::OnClickContinue));
    const Step &step = sceneObjectAccessor.at(type);
    step.object->SetActive(true);
    // The box has to be in the list before the list goes to the scrim, or the explanation itself
    // would be darkened.
    AddFtueCutoutImage(step.kind, step.box.Get());
    // Only the first step raises the scrim; the later ones just exchange the cutouts, so the guide
    // has to be entered at RIBBONS.
    AddShowFTUECutouts(images.at(step.kind), {}, type == RIBBONS);
}

void TeamsLeaguesFTUEUiController::HideCurrentFTUE() {
    continueOverlayButton->Host()->SetActive(false);
    continueOverlayButton->Clicked.Remove(Delegate(this, &TeamsLeaguesFTUEUiController::OnClickContinue));
    if (currentStep != NONE) {
        const Step &step = sceneObjectAccessor.at(currentStep);
        step.object->SetActive(false);
        // The scrim comes down only after the last step, so that it doesn't flicker between steps.
        RemoveHideFTUECutouts(images.at(step.kind), {}, currentStep == BENEFITS);
    }
    currentStep = NONE;
}

void TeamsLeaguesFTUEUiController::Unbind() {
    if (currentStep == NONE)
        return;
    HideCurrentFTUE();
    // HideCurrentFTUE leaves the scrim up after the first two steps, so leaving the page in the
    // middle of the guide has to hide it here.
    cutoutScrimBinding->Hide();
}

void TeamsLeaguesFTUEUiController::Continue() {
    // Kept because HideCurrentFTUE sets currentStep to NONE.
    const TeamsLeaguesFTUEType ended = currentStep;
    HideCurrentFTUE();
    if (ended == RIBBONS)
        return ShowFTUE(ADVANCEMENT);
    if (ended == ADVANCEMENT)
        return ShowFTUE(BENEFITS);
    const Teams *teams = clubsBindable->TeamsState();
    // A call with no step showing ends here, so it can't mark the guide as seen.
    if (ended != BENEFITS || !teams)
        return;
    teams->SetFTUELeaguesRequestTrackNumber(ConfigOfLeagues().ftueLeaguesRequestTrackNumber);
    // With the stage back at 0, a later edition with a higher number passes the check again.
    teams->SetFTUELeaguesProcessTrackNumber(PROCESS_POPUP);
    ClearAllFtueImages();
    // Comes after the new number is stored, so that CanShowFTUE already returns false for whatever
    // the refresh sets off.
    clubsBindable->OnForceLeaguesRefresh();
}

// --- Cutouts ---

std::vector<Ref<Image>> *TeamsLeaguesFTUEUiController::ImagesOf(std::string_view kind) {
    const auto found = images.find(kind);
    return found == images.end() ? nullptr : &found->second;
}

void TeamsLeaguesFTUEUiController::AddFtueCutoutImage(std::string_view type, Image *image) {
    // Only extends the list. The scrim gets the image when the step is next shown; a null image is
    // stored too, but skipped there.
    if (const auto list = ImagesOf(type))
        list->emplace_back(image);
}

void TeamsLeaguesFTUEUiController::ClearFtueImages(std::string_view type) {
    // Doesn't touch the scrim. If the list were cleared while its step is showing, HideCurrentFTUE
    // would no longer know which cutouts to remove; Continue therefore hides the step first.
    if (const auto list = ImagesOf(type))
        list->clear();
}

void TeamsLeaguesFTUEUiController::ClearAllFtueImages() {
    // Empties the lists but keeps their keys, which ShowFTUE and HideCurrentFTUE need for
    // images.at().
    for (const std::string_view type : {IMG_RIBBON, IMG_ADVANCEMENT, IMG_BENEFIT})
        ClearFtueImages(type);
}

void TeamsLeaguesFTUEUiController::AddShowFTUECutouts(const std::vector<Ref<Image>> &shown,
                                                      const std::vector<Ref<Button>> &buttons, bool showCutout) {
    // Removes the cutouts first, so that nothing is cut out twice.
    RemoveHideFTUECutouts(shown, buttons, false);
    for (const Ref<Image> &image : shown)
        if (image)
            cutoutScrimBinding->AddCutout(image.Get());
    for (const Ref<Button> &button : buttons)
        if (button)
            cutoutScrimBinding->AddCutout(button.Get());
    if (showCutout)
        cutoutScrimBinding->Show("Map_HUD_FTUE", 1);
}

// Hiding the scrim is a separate choice: AddShowFTUECutouts passes false to renew the cutouts
// while the scrim stays up.
void TeamsLeaguesFTUEUiController::RemoveHideFTUECutouts(const std::vector<Ref<Image>> &hidden,
                                                         const std::vector<Ref<Button>> &buttons, bool hideCutout) {
    for (const Ref<Image> &image : hidden)
        if (image)
            cutoutScrimBinding->RemoveCutout(image.Get());
    for (const Ref<Button> &button : buttons)
        if (button)
            cutoutScrimBinding->RemoveCutout(button.Get());
    if (hideCutout)
        cutoutScrimBinding->Hide();
}

// The step map, the image lists and currentStep aren't described; they are set up in code and
// begin anew with each object.
void TeamsLeaguesFTUEUiController::Describe(TypeDescription<TeamsLeaguesFTUEUiController> type) {
    using Self = TeamsLeaguesFTUEUiController;
    type.Base<AbstractBindableComponent>()
        .Fields<&Self::pageNavigationManager, &Self::clubsBindable, &Self::continueOverlayButton,
                &Self::cutoutScrimBinding, &Self::ribbonsFTUEObject, &Self::advancementFTUEObject,
                &Self::benefitsFTUEObject, &Self::ribbonFTUEBoxImage, &Self::advancementFTUEBoxImage,
                &Self::benefitsFTUEBoxImage, &Self::ftueRibbonText, &Self::ftueRankText, &Self::ftueBenefitsText>();
}
DESCRIBED_TYPE(TeamsLeaguesFTUEUiController, "Tarrowby.TeamsLeaguesFTUEUiController")

}
