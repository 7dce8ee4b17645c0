/*
 * Runs the popups of the race, from the invitation to the end. Each Initialize marks its popup as
 * shown, fills the views from the event model and, where it applies, binds the season's pictures
 * over the plain ones. Popups hand the player on by queueing the next one: accepting the
 * invitation starts the task and queues the race, while a claimed or lost task queues a new
 * invitation as long as the event goes on. Progress lives in the model, so a popup reads it there
 * and gets only the event's ID from the one before.
 */
#include "Game/LiveEvents/DadavUvori/DadavUvoriPopups.h"

#include "Game/Flow/Greeting.h"
#include "Game/LiveEvents/DadavUvori/DadavUvoriTrack.h"
#include "Game/Rewards/RewardTooltips.h"
#include "Game/Themes/EventThemeData.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Bytes.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;
using RewardTextFormat = RewardHolderView::RewardTextFormat;

// TConfig decides which popup opens, so the event's ID is all that has to be filled in. TConfig
// needs a default constructor and an ID field.
template <typename TConfig>
static std::shared_ptr<TConfig> StreakRacePopup(const std::string &eventId) {
    auto config = std::make_shared<TConfig>();
    config->ID = eventId;
    return config;
}

// --- The invitation ---

void DadavUvoriOptInPopup::Initialize() {
    // The model must exist when a popup is initialised. Handlers that run later ask for it again
    // and accept null.
    DadavUvoriQuestModel &race = *EventModel();
    race.PopupShown();
    const bool isDuel = race.DonutDuelEnabled();
    backingImage->SetSprite((isDuel ? donutDuelBackingSprite : race.GetDataFromTaskIndex(backingSprites)).Get());
    donutMugImage->SetSprite((isDuel ? donutDuelDonutSprite : race.GetDataFromTaskIndex(donutSprites)).Get());
    titleText->SetText(race.TitleText());
    // The duel is tested first, so a duel never gets the text for the final task. All three texts
    // receive the goal as their argument.
    const std::string_view body = isDuel               ? "donut_duel_start_body"
                                  : race.IsFinalTask() ? "donut_break_start_body_final_new"
                                                       : "donut_break_start_body_new";
    bodyText->SetText(Services::Translation()->Translate(body, race.Goal()));
    StartTimer();
    // The plain mug picture is already set, so it stays if no theme arrives. The callback asks for
    // the model again instead of capturing `race`, and so keeps no reference to a model that may
    // be gone.
    if (!isDuel)
        race.BindThemeData({this, [this](DadavUvoriThemeData *theme) {
                                if (const auto *shown = EventModel(); shown && theme)
                                    donutMugThemedImage.BindSprite(
                                        shown->GetDataFromTaskIndex(theme->donutInMugSprites).Get());
                            }});
}

void DadavUvoriOptInPopup::OnShowComplete() {
    PopupOfModel::OnShowComplete();
    displayMainPopup = false;
}

void DadavUvoriOptInPopup::OnOptInButton() {
    // The task starts before the popup closes, so the race popup finds it running. If the model is
    // gone, the flag stays false and the popup just closes without leading anywhere.
    if (DadavUvoriQuestModel *race = EventModel()) {
        race->StartEvent();
        displayMainPopup = true;
    }
    Close();
}

void DadavUvoriOptInPopup::OnHideComplete() {
    // Must come before the base class's function, which may open the next popup at once.
    if (std::exchange(displayMainPopup, false))
        Services::Popup()->SetNextPopup(StreakRacePopup<DadavUvoriPopupConfig>(EventId()));
    PopupOfModel::OnHideComplete();
}

// --- The race ---

void DadavUvoriPopup::Initialize() {
    DadavUvoriQuestModel &race = *EventModel();
    race.PopupShown();
    // The manager gets the model and this popup before anything else uses it. BindThemeData and
    // OnShowComplete both rely on this setup.
    playerManager->Setup(&race, *this);
    const auto &container = sharedAssets->GetContainerSprites(race);
    currentGiftImage->SetSprite(container.spriteClosed.Get());
    SetupBackgrounds(race);
    titleText->SetText(race.TitleText());
    SetupDescription(race);
    SetupTooltips(race);
    StartTimer();
    SetupButtons(race);

    // The template must be copied first, as it would otherwise overwrite the sprites, effect level
    // and subtitle set below. Without a template, those values are set on top of what
    // claimPresentation already holds.
    if (templateRewardSetData)
        templateRewardSetData->CopyTo(claimPresentation);
    claimPresentation.containerClosedSprite = container.spriteClosed;
    claimPresentation.containerOpenSprite = container.spriteOpen;
    claimPresentation.vfxOverride =
        race.IsFinalTask() ? RewardSetData::VFXLevel::Large : RewardSetData::VFXLevel::Medium;
    claimPresentation.RewardsScreenSubtitleArgs = {1};
    if (!race.DonutDuelEnabled())
        race.BindThemeData(Delegate(this, &DadavUvoriPopup::BindThemeData));
}

// Bound for a race but not for a duel, so a duel keeps the top backing that SetupBackgrounds gave
// it.
void DadavUvoriPopup::BindThemeData(DadavUvoriThemeData *themeData) {
    const DadavUvoriQuestModel *race = EventModel();
    if (!race || !themeData)
        return;
    playerManager->BindThemeData(*race, *themeData);
    topBackingThemedImage.BindSprite(themeData->topBackingSprite.Get());
}

void DadavUvoriPopup::SetupBackgrounds(const DadavUvoriQuestModel &race) const {
    const bool isDuel = race.DonutDuelEnabled();
    // A race without any backing sprites keeps the pictures it has, the top one included. A duel
    // doesn't use that list, so an empty list doesn't stop it.
    if (!backingImage || (!isDuel && backingSprites.empty()))
        return;
    backingImage->SetSprite((isDuel ? donutDuelBackingSprite : race.GetDataFromTaskIndex(backingSprites)).Get());
    if (topBackingImage)
        topBackingImage->SetSprite((isDuel ? donutDuelTopBackingSprite : topBackingSprite).Get());
}

// Returns the colour in a form such as "FFD040".
static std::string HexOf(const Color &color) {
    // The conversion turns the channels into bytes first. Red 255, green 208 and blue 64 give
    // "FFD040"; alpha is dropped.
    const Color32 bytes(color);
    const uint8_t channels[] = {bytes.r, bytes.g, bytes.b};
    return ToHex(channels, LetterCase::Upper);
}

// The tests narrow down step by step: first a win to claim, then a race still open, and what
// remains is the END state. There, an event that goes on means the player lost this task, while a
// completed event means either that everything was won or that time ran out.
std::string DadavUvoriPopup::DescriptionOf(const DadavUvoriQuestModel &race) const {
    ITranslationService &texts = *Services::Translation();
    const bool isDuel = race.DonutDuelEnabled();
    const auto text = [&](std::string_view ofRace, std::string_view ofDuel) {
        return texts.Translate(isDuel ? ofDuel : ofRace);
    };
    const PlayerFacingStates state = race.CurrentState();
    if (state == PlayerFacingStates::CLAIM)
        return text("donut_break_main_win_new", "donut_duel_main_win");
    // The goal and the highlight colour go into the text as arguments, the colour as hex digits.
    // This text is shared by race and duel, so only the colour differs between them.
    if (state != PlayerFacingStates::END)
        return texts.Translate("donut_break_main_goal_new", race.Goal(),
                               HexOf(isDuel ? donutDuelDescriptionTextHighlightColor
                                            : race.GetDataFromTaskIndex(descriptionTextHighlightColors)));
    if (!race.EventComplete())
        return text("donut_break_main_loss_new", "donut_duel_main_loss");
    // Both conditions are needed for the "complete" text: being on the final task isn't enough
    // while its prize is unclaimed.
    return race.IsFinalTask() && race.FinalRewardClaimed()
               ? text("donut_break_end_complete_new", "donut_duel_end_complete")
               : text("donut_break_end_timeout_new", "donut_duel_end_timeout");
}

void DadavUvoriPopup::SetupDescription(const DadavUvoriQuestModel &race) const {
    const bool isDuel = race.DonutDuelEnabled();
    descriptionText->SetText(DescriptionOf(race));
    // The material and the backing colour are chosen by the same rule as the highlight colour in
    // DescriptionOf, so that all three match for a task or a duel.
    descriptionText->SetSharedMaterial(
        (isDuel ? donutDuelDescriptionTextMaterial : race.GetDataFromTaskIndex(fontMaterials)).Get());
    descriptionBacking->SetColor(isDuel ? donutDuelDescriptionBackingColor
                                        : race.GetDataFromTaskIndex(backgroundColors));
}

void DadavUvoriPopup::SetupTooltips(const DadavUvoriQuestModel &race) const {
    const RewardModels rewards = race.Rewards();
    // The seed is made from the task's index, and both tooltips get the same seed and the same
    // rewards. They differ only in the view they are aimed at.
    const int32_t seed = race.RewardSeed({ToText(race.TaskIndex())});
    const std::string title = Services::Translation()->Translate("rewards");
    giftTooltip->UpdateViewData(rewards, giftTooltipTarget.Get(), RewardTextFormat::RewardFormatter, seed)
        .SetTitle(title);
    rankTooltip->UpdateViewData(rewards, rankTooltipRepaintTarget.Get(), RewardTextFormat::RewardFormatter, seed)
        .SetTitle(title);
}

void DadavUvoriPopup::SetupButtons(const DadavUvoriQuestModel &race) const {
    // A prize that was won in time must be claimed, so the popup then has no close button.
    const bool mustClaim =
        race.CurrentState() == PlayerFacingStates::CLAIM && !race.FinalRewardClaimed() && race.EventComplete();
    xButton->SetActive(!mustClaim);
    // A duel shows the "vs" icon and a race the info button, never both.
    infoButton->SetActive(!race.DonutDuelEnabled());
    vsIcon->SetActive(race.DonutDuelEnabled());
}

void DadavUvoriPopup::OnShowComplete() {
    PopupOfModel::OnShowComplete();
    // Waits until the popup is fully shown, so the player doesn't miss the start of the
    // animations.
    playerManager->PlayProgressAnimations();
    // The exchange clears the flag in the model, so the tooltip opens by itself once and not again
    // at the next showing, unless the flag is set anew.
    if (DadavUvoriQuestModel *race = EventModel(); race && std::exchange(race->AutoShowRewardTooltip, false))
        giftTooltip->Show(false, GenericTooltip::standardAutoHideTime);
}

void DadavUvoriPopup::Claim() {
    DadavUvoriQuestModel *race = EventModel();
    // Kept in a member because the reward flow gets only a raw pointer, and the rewards must
    // outlive this function.
    claimed = race ? race->ClaimRewards() : nullptr;
    const ServiceRef<IRewardFlowManager> flow;
    // With nothing to claim or to show there is no reward screen, so its callback would never
    // close this popup. It is therefore closed here.
    if (!claimed || !flow || !flow->HasRewards({claimed.get()}))
        return Close();
    // The flow gets its own copy of claimPresentation. When the rewards have been shown, the
    // callback queues the next invitation and closes this popup.
    flow->ShowPopup({claimed.get()}, {.rewardSetData = std::make_shared<RewardSetData>(claimPresentation),
                                      .onComplete = {this, [this] { ShowOptInPopup(true); }}});
}

void DadavUvoriPopup::ShowOptInPopup(bool close) {
    // A completed event offers no further task, so nothing is queued then. Queueing comes before
    // closing, so the invitation is already waiting when the popup has gone.
    if (const DadavUvoriQuestModel *race = EventModel(); race && !race->EventComplete())
        Services::Popup()->SetNextPopup(StreakRacePopup<DadavUvoriOptInPopupConfig>(EventId()));
    if (close)
        Close();
}

void DadavUvoriPopup::ShowInfoPopup() {
    Services::Popup()->DisplayImmediate(StreakRacePopup<DadavUvoriInfoPopupConfig>(EventId()));
}

void DadavUvoriPopup::OnHideComplete() {
    DadavUvoriQuestModel *const race = EventModel();
    // If a rival has won while the popup was open, the player sees the result before he is offered a new race.
    const bool hasNews = race && race->HasUnseenResult();
    // The lost task is ended first, and ShowOptInPopup then asks again whether the event is
    // complete. It gets false because this popup is already closing. Both steps come before the
    // base class's function, which may open the next popup.
    if (!hasNews && race && !race->EventComplete() && race->TaskLost()) {
        race->EndTask(false);
        ShowOptInPopup(false);
    }
    PopupOfModel::OnHideComplete();
    // Uses the answer taken before hiding, so the result is followed up only once this popup is
    // out of the way.
    if (hasNews)
        Greeting::GoOn();
}

// --- All tasks ---

void DadavUvoriInfoPopup::Initialize() {
    DadavUvoriQuestModel &race = *EventModel();
    race.PopupShown();
    donutImage->SetSprite(dadavUvoriSharedAssets->CurrentDonutSprite(race));
    titleText->SetText(race.TitleText());
    SetupTooltips(race);
    SetupProgress(race);
    race.BindThemeData(Delegate(this, &DadavUvoriInfoPopup::BindThemeData));
}

void DadavUvoriInfoPopup::SetupTooltips(const DadavUvoriQuestModel &race) const {
    const std::string title = Services::Translation()->Translate("rewards");
    // Each tooltip shows the rewards of its own task, not those of the current one. Stopping at
    // the shorter list keeps a tooltip without a target from being read.
    for (size_t i = 0; i < std::min(rewardTooltips.size(), tooltipTargets.size()); ++i)
        rewardTooltips[i]
            ->UpdateViewData(race.TaskRewards(int32_t(i)), tooltipTargets[i].Get(), RewardTextFormat::RewardFormatter,
                             -1)
            .SetTitle(title);
}

void DadavUvoriInfoPopup::SetupProgress(const DadavUvoriQuestModel &race) const {
    // The index equals the number of tasks already won, but it doesn't count the last one. At
    // index 2 of 5 tasks, boxes 0 and 1 are open and the bar stands at 0.4. At index 4 with the
    // final prize claimed, done is 5 and the bar is full.
    const int32_t done = race.TaskIndex() + (race.FinalRewardClaimed() ? 1 : 0);
    for (size_t i = 0; i < std::min(giftBoxClosedImages.size(), giftBoxOpenImages.size()); ++i) {
        const auto &container = dadavUvoriSharedAssets->GetContainerSpritesAtTier(int32_t(i));
        const bool isOpen = int32_t(i) < done;
        giftBoxOpenImages[i]->SetSprite(container.spriteOpen.Get());
        giftBoxOpenImages[i]->Host()->SetActive(isOpen);
        giftBoxClosedImages[i]->SetSprite(container.spriteClosed.Get());
        giftBoxClosedImages[i]->Host()->SetActive(!isOpen);
    }
    for (size_t i = 0; i < donutCheckMarks.size(); ++i)
        donutCheckMarks[i]->SetActive(int32_t(i) < done);
    // The check avoids a division by zero, and the casts keep 2 / 5 from becoming 0.
    if (race.NumTasks() > 0)
        barFill->SetFillAmount(float(done) / float(race.NumTasks()));
    // The keys count from 1, so the first label uses "donut_break_donut_1". These are default
    // names, which BindThemeData may replace.
    for (size_t i = 0; i < donutNames.size(); ++i)
        donutNames[i]->SetText(Services::Translation()->Translate("donut_break_donut_" + ToText(i + 1)));
}

void DadavUvoriInfoPopup::BindThemeData(DadavUvoriThemeData *themeData) {
    const DadavUvoriQuestModel *race = EventModel();
    if (!race || !themeData)
        return;
    for (size_t i = 0; i < std::min(donutThemedImages.size(), themeData->donutSprites.size()); ++i)
        donutThemedImages[i].BindSprite(themeData->donutSprites[i].Get());
    // Runs after SetupProgress has set the default names. Labels beyond the end of the theme's
    // list keep those names.
    for (size_t i = 0; i < std::min(donutNames.size(), themeData->donutNameTranslationKeys.size()); ++i)
        donutNames[i]->SetText(Services::Translation()->Translate(themeData->donutNameTranslationKeys[i]));
    progressBarDonutThemedImage.BindSprite(race->GetDataFromTaskIndex(themeData->donutSprites).Get());
}

void DadavUvoriInfoPopup::ShowTooltip(int32_t index) const {
    // An index outside the list is ignored.
    if (index >= 0 && size_t(index) < rewardTooltips.size())
        rewardTooltips[size_t(index)]->Show(true);
}

// --- End of the race ---

void DadavUvoriEndPopup::Initialize() {
    DadavUvoriQuestModel &race = *EventModel();
    race.PopupShown();
    const bool isDuel = race.DonutDuelEnabled();
    backingImage->SetSprite((isDuel ? donutDuelBackingSprite : defaultBackingSprite).Get());
    donutMugImage->SetSprite((isDuel ? donutDuelDonutSprite : defaultDonutSprite).Get());
    ShowTime();
    bodyText->SetText(
        Services::Translation()->Translate(isDuel ? "donut_duel_end_timeout" : "donut_break_end_timeout_new"));
    if (!isDuel)
        race.BindThemeData({this, [this](DadavUvoriThemeData *theme) {
                                // Takes the theme's first picture whatever the task is, just as
                                // the plain picture here doesn't depend on the task. The check is
                                // needed because front() on an empty list is undefined.
                                if (theme && !theme->donutInMugSprites.empty())
                                    donutMugThemedImage.BindSprite(theme->donutInMugSprites.front().Get());
                            }});
}

// displayMainPopup is left out, as it is only state of the running popup.
void DadavUvoriOptInPopup::Describe(TypeDescription<DadavUvoriOptInPopup> type) {
    using Self = DadavUvoriOptInPopup;
    type.Base<PopupOfModel>()
        .Fields<&Self::donutMugImage, &Self::backingImage, &Self::donutSprites, &Self::backingSprites, &Self::titleText,
                &Self::bodyText, &Self::donutMugThemedImage, &Self::backingThemedImage, &Self::donutDuelDonutSprite,
                &Self::donutDuelBackingSprite>()
        .Methods<&Self::OnOptInButton>();
}
// A new picture, colour or label must be added to this list as well as to the class.
// claimPresentation and claimed are filled at run time and aren't listed.
void DadavUvoriPopup::Describe(TypeDescription<DadavUvoriPopup> type) {
    using Self = DadavUvoriPopup;
    type.Base<PopupOfModel>()
        .Fields<&Self::playerManager, &Self::titleText, &Self::currentGiftImage, &Self::topBackingImage,
                &Self::backingImage, &Self::topBackingSprite, &Self::backingSprites, &Self::giftTooltip,
                &Self::rankTooltip, &Self::giftTooltipTarget, &Self::rankTooltipRepaintTarget,
                &Self::descriptionBacking, &Self::descriptionText, &Self::backgroundColors,
                &Self::descriptionTextHighlightColors, &Self::fontMaterials, &Self::xButton, &Self::infoButton,
                &Self::vsIcon, &Self::sharedAssets, &Self::topBackingThemedImage, &Self::templateRewardSetData,
                &Self::donutDuelBackingSprite, &Self::donutDuelTopBackingSprite,
                &Self::donutDuelDescriptionBackingColor, &Self::donutDuelDescriptionTextHighlightColor,
                &Self::donutDuelDescriptionTextMaterial>()
        .Methods<&Self::ShowInfoPopup>();
}
void DadavUvoriInfoPopup::Describe(TypeDescription<DadavUvoriInfoPopup> type) {
    using Self = DadavUvoriInfoPopup;
    type.Base<PopupOfModel>()
        .Fields<&Self::titleText, &Self::rewardTooltips, &Self::tooltipTargets, &Self::donutImage, &Self::barFill,
                &Self::donutCheckMarks, &Self::giftBoxClosedImages, &Self::giftBoxOpenImages, &Self::donutNames,
                &Self::dadavUvoriSharedAssets, &Self::donutThemedImages, &Self::progressBarDonutThemedImage>()
        .Methods<&Self::ShowTooltip>();
}
void DadavUvoriEndPopup::Describe(TypeDescription<DadavUvoriEndPopup> type) {
    using Self = DadavUvoriEndPopup;
    type.Base<PopupOfModel>()
        .Fields<&Self::donutMugImage, &Self::backingImage, &Self::defaultDonutSprite, &Self::defaultBackingSprite,
                &Self::bodyText, &Self::donutMugThemedImage, &Self::donutDuelDonutSprite,
                &Self::donutDuelBackingSprite>();
}
DESCRIBED_TYPE(DadavUvoriOptInPopup, "Tarrowby.DadavUvoriOptInPopup")
DESCRIBED_TYPE(DadavUvoriPopup, "Tarrowby.DadavUvoriPopup")
DESCRIBED_TYPE(DadavUvoriInfoPopup, "Tarrowby.DadavUvoriInfoPopup")
DESCRIBED_TYPE(DadavUvoriEndPopup, "Tarrowby.DadavUvoriEndPopup")

}
