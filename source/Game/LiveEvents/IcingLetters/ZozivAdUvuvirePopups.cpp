/*
 * Opens the popup for the word of the day and the one that announces a new word. Setup finds the
 * word's model and its main event, hands the word to the child components and picks the opening
 * animation. Once the popup has opened, the index of the letter to reveal is cleared and the word
 * is marked as announced. When the player accepts the announcement, the word's popup is queued as
 * the next one.
 */
#include "Game/LiveEvents/IcingLetters/ZozivAdUvuvirePopups.h"

#include "Game/EventKit/Quests/QuestGuides.h"
#include "Game/LiveEvents/IcingLetters/ZozivAdUvuvireQuestModels.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Web/ServerRoot.h"

namespace Tarrowby {

using namespace Norvex;

DESCRIBED_EVENT_POPUP(ZozivAdUvuvirePopupConfig)
DESCRIBED_EVENT_POPUP(ZozivAdUvuvireWatchPopupConfig)

static TypedLogger &WordPopupLog() { return Services::GetLogger<ZozivAdUvuvirePopup>(); }

// Finds the main event by the id that the step carries. Null if the quest found is of another
// class, so callers check the result.
static ZozivAdUvuvireQuestModel *EventOf(const BaseTBQuestModel &step) {
    return dynamic_cast<ZozivAdUvuvireQuestModel *>(ServiceRef<IQuestModelManager>()->GetById(step.MainQuestId()));
}

// --- Word of the day ---

bool ZozivAdUvuvirePopup::Setup() {
    if (!PopupOfEvent::Setup())
        return false;
    word = dynamic_cast<ZozivAdUvuvireSubQuestModel *>(Model());
    if (!word)
        return false;
    mainQuest = EventOf(*word);
    // Components that registered before the word was known get it here. Later ones get it in
    // RegisterComponentToBind, which passes nothing on while word is still null.
    for (IBindableComponent *const component : RegisteredComponents())
        SetupComponent(*component);
    const std::string_view trigger = ChooseIntro();
    showTriggerHash = trigger;
    WordPopupLog().Debug("[ZaU] show complete triggering: {0}", trigger);
    return true;
}

std::string_view ZozivAdUvuvirePopup::ChooseIntro() {
    const auto *const guide = word->GetComponent<QuestFtue>();
    // The first explanation takes precedence over every other opening. It also counts as a showing
    // of the event's and the word's own guides.
    if (mainQuest && RunOnceFtue && RunOnceFtue->ShouldShow(mainQuest.Get(), false)) {
        if (const auto *const eventGuide = mainQuest->GetComponent<QuestFtue>())
            eventGuide->IncrementShown(*mainQuest);
        RunOnceFtue->IncrementShown(*mainQuest);
        if (guide)
            guide->IncrementShown(*word);
        return "show_ftue";
    }
    // With a letter waiting to be revealed, guide and warning are passed over and the plain
    // trigger opens the popup: index 2 gives SHOW_TRIGGER, while -1 goes on to
    // ChooseIntroInProgress.
    if (word->State() == QuestModelState::InProgress && word->RevealCharacterIndex() == -1)
        return ChooseIntroInProgress();
    if (word->State() != QuestModelState::RewardsGranted)
        return SHOW_TRIGGER;
    if (guide)
        guide->IncrementShown(*word);
    if (const auto *const warning = word->GetComponent<QuestExpirationWarning>())
        warning->IncrementWarningPopupShown(*word);
    return word->MilestoneReached() ? "show_solved" : "show_wait";
}

std::string_view ZozivAdUvuvirePopup::ChooseIntroInProgress() {
    const auto *const guide = word->GetComponent<QuestFtue>();
    const auto *const warning = word->GetComponent<QuestExpirationWarning>();
    // A win after failed attempts has uncovered no letter, and this opening comes before any
    // guide. The warning is counted by hand, as ShouldShowWarningPopup isn't asked on this path.
    if (word->DisplayOnFinalWin()) {
        if (warning)
            warning->IncrementWarningPopupShown(*word);
        return "show_no1stwin";
    }
    if (guide && guide->ShouldShow(word.Get(), true))
        return "show_new";
    return warning && warning->ShouldShowWarningPopup(*word, true) ? "show_no1stwin" : SHOW_TRIGGER;
}

void ZozivAdUvuvirePopup::RegisterComponentToBind(IBindableComponent &component) {
    AutoRotatingPopup::RegisterComponentToBind(component);
    if (word)
        SetupComponent(component);
}

void ZozivAdUvuvirePopup::SetupComponent(IBindableComponent &component) {
    if (auto *const questPart = dynamic_cast<BindableModelComponent<IBaseQuestModel *> *>(&component)) {
        WordPopupLog().Debug("QuestModel setup for: {0}", questPart->Name());
        questPart->Setup(word.Get());
    } else if (auto *const wordPart =
                   dynamic_cast<BindableModelComponent<IZozivAdUvuvireSubQuestModel *> *>(&component)) {
        wordPart->Setup(word.Get());
    }
}

// Marks the word as announced: a player who has opened this popup needn't be told of the word any more.
static void MarkAsTold(ZozivAdUvuvireQuestModel &event) {
    event.WatchPopupShown();
    for (const auto &[id, quest] : event.GetSubQuests<IQuestModel>())
        if (auto *const herald = dynamic_cast<ZozivAdUvuvireWatchQuestModel *>(quest))
            herald->WatchPopupShown();
}

void ZozivAdUvuvirePopup::OnShowComplete() {
    // The letters have read the index in Bind and keep their own mark, so it can be cleared before
    // the base class goes on. If it stayed, the next opening would reveal the same letter again.
    if (word)
        word->SetRevealCharacterIndex(-1);
    if (mainQuest)
        MarkAsTold(*mainQuest);
    AutoRotatingPopup::OnShowComplete();
}

void ZozivAdUvuvirePopup::Close() {
    // Clears displayOnFinalWin too, so the opening for a win without a letter isn't repeated next
    // time.
    if (word)
        word->RefreshLastProgress();
    AutoRotatingPopup::Close();
}

void ZozivAdUvuvirePopup::OpenTermsDisclosure() {
    if (const std::string terms = word ? word->TermsDisclosureURL() : ""; !terms.empty())
        Device::OpenAddress(ServerRoot::Fill(terms));
}

void ZozivAdUvuvirePopup::RewardsShown() {
    GetComponent<Animator>()->SetTrigger(word && word->AllWordsCollected() ? "show_reward_end" : "show_reward");
}

// --- Announcing a new word ---

void ZozivAdUvuvireWatchPopup::OnShowComplete() {
    if (auto *const quest = dynamic_cast<ZozivAdUvuvireWatchQuestModel *>(Model()))
        quest->WatchPopupShown();
    BasePopup::OnShowComplete();
}

void ZozivAdUvuvireWatchPopup::Affirmative() {
    const auto *const quest = dynamic_cast<ZozivAdUvuvireWatchQuestModel *>(Model());
    const ZozivAdUvuvireQuestModel *const event = quest ? EventOf(*quest) : nullptr;
    // Queued before the base class handles the answer. Without a puzzle or a configured popup,
    // nothing is queued.
    if (const ZozivAdUvuvireSubQuestModel *const word = event ? event->Puzzle() : nullptr; word && wordPopup)
        Services::Popup()->SetNextPopup(wordPopup->InstanceFor(word->Id()));
    BasePopup::Affirmative();
}

void ZozivAdUvuvirePopup::Describe(TypeDescription<ZozivAdUvuvirePopup> type) {
    type.Base<BaseAutoRotatingEventPopup<ZozivAdUvuvirePopupConfig>>()
        .Fields<&ZozivAdUvuvirePopup::RunOnceFtue>()
        .Methods<&ZozivAdUvuvirePopup::OpenTermsDisclosure, &ZozivAdUvuvirePopup::RewardsShown>();
}
void ZozivAdUvuvireWatchPopup::Describe(TypeDescription<ZozivAdUvuvireWatchPopup> type) {
    type.Base<BaseEventPopup<ZozivAdUvuvireWatchPopupConfig>>().Fields<&ZozivAdUvuvireWatchPopup::wordPopup>();
}
DESCRIBED_TYPE(ZozivAdUvuvirePopup, "Tarrowby.ZozivAdUvuvirePopup")
DESCRIBED_TYPE(ZozivAdUvuvireWatchPopup, "Tarrowby.ZozivAdUvuvireWatchPopup")

}
