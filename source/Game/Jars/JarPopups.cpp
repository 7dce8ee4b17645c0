/*
 * Runs the jar event's popups: the main one, which invites the player or animates the jars, and
 * the one with the results. The UI flow picks between them by the event's phase, both for its own
 * queue and for the map's sequence. The main popup first draws what the player has already seen,
 * then a routine fills the jars and replaces the full ones. Closing it early stops the routine and
 * makes the replacements at once. The routine looks the model up again after its waits, as the
 * event may be gone by then.
 */
#include "Game/Jars/JarPopups.h"

#include "Game/Achievements/AchievementValidators.h"
#include "Game/Events/MapEvents.h"
#include "Game/Jars/ZivozirJarPombleModel.h"
#include "Game/UI/Sequences/SequencedPopup.h"

#include "Engine/Services/EventService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::Services;
using ModelState = ZivozirJarPombleModel::ModelState;

Norvex::IEventModel *ZivozirJarPombleInfoPopup::GetEventById(const std::string &id) const {
    const Norvex::ServiceRef<IAchievementModelManager> achievements;
    return achievements ? dynamic_cast<Norvex::IEventModel *>(achievements->GetById(id)) : nullptr;
}

ZivozirJarPombleModel *ZivozirJarPombleInfoPopup::Jars() const {
    return dynamic_cast<ZivozirJarPombleModel *>(Model());
}

// --- The main popup ---

void ZivozirJarPomblePopup::Initialize() {
    // Affirmative calls this again after the player joins, so a routine from before must not go on
    // changing the views.
    progress.Stop();
    const bool isInvitation = Jars()->CurrentState() == ModelState::OPTIN;
    looks->Show(isInvitation ? "invitation" : "jars");
    caption->SetText(Services::Translation()->Translate(isInvitation ? "event_start" : "play"));
    ShowJars();
    ShowCabinet();
}

void ZivozirJarPomblePopup::ShowJars() const {
    for (size_t i = 0; i < jars.size(); ++i) {
        // Draws the count the player has seen, not the collected one: a jar with 8 pieces of which
        // 5 were seen starts at 5, and ShowProgress fills in the rest. Views beyond the number of
        // active jars are hidden.
        const auto jar = Jars()->ActiveJar(int32_t(i));
        jars[i]->Host()->SetActive(int32_t(i) < Jars()->ActiveJarsCount());
        jars[i]->Show(jar.get(), jar ? jar->shown : 0);
    }
}

void ZivozirJarPomblePopup::ShowCabinet() const {
    for (size_t i = 0; i < shelves.size(); ++i) {
        // Shelves beyond the event's number are only hidden, not filled.
        const bool isThere = int32_t(i) < Jars()->ShelvesPerCabinet();
        shelves[i]->Host()->SetActive(isThere);
        if (isThere)
            shelves[i]->Show(*Jars(), int32_t(i));
    }
}

JarView *ZivozirJarPomblePopup::ViewAt(int32_t place) const {
    return place >= 0 && place < int32_t(jars.size()) ? jars[place].Get() : nullptr;
}

void ZivozirJarPomblePopup::OnShowComplete() {
    ZivozirJarPombleInfoPopup::OnShowComplete();
    if (!Jars())
        return;
    Jars()->MarkShown();
    // During the invitation and the results there is nothing to animate.
    if (Jars()->IsActive()) {
        progress = ShowProgress();
        StartRoutine(progress);
    }
}

Routine ZivozirJarPomblePopup::ShowProgress() {
    // The number of steps is read once, before the first one. The model chooses the jar for each
    // step, and a place without a jar or a view uses up its step without a wait.
    for (int32_t left = Jars()->JarProgressCount(); left > 0 && Jars(); --left) {
        const int32_t place = Jars()->NextProgressJarIndex(false);
        const auto jar = Jars()->ActiveJar(place);
        if (JarView *view = jar ? ViewAt(place) : nullptr)
            co_await view->Fill(jar);
    }
    // Now fills the other jars that have progress, from earlier levels.
    for (int32_t place = 0; place < int32_t(jars.size()) && Jars(); ++place) {
        const auto jar = Jars()->ActiveJar(place);
        if (jar && jar->shown < jar->collected)
            co_await jars[place]->Fill(jar);
    }
    // Comes last, so that a jar is seen to fill up before it leaves.
    co_await ReplaceJars();
}

Routine ZivozirJarPomblePopup::ReplaceJars() {
    // Goes on until no full jar is left, which a negative index signals, since a replacement may
    // be followed by another full jar.
    while (Jars() && Jars()->CompletedJarIndex() >= 0) {
        const int32_t place = Jars()->CompletedJarIndex();
        JarView *view = ViewAt(place);
        // A jar without a view is still replaced, just with no animation and a wait of 0 seconds.
        const float seconds = view ? view->Play("Leave") : 0;
        co_await WaitForSeconds(seconds);
        // Giving up when nothing was replaced also keeps the loop from repeating forever on the
        // same jar.
        if (!Jars() || !Jars()->ReplaceCompletedJar())
            co_return;
        ShowCabinet();
        if (!view)
            continue;
        // The place was noted before the replacement, so it now holds the new jar.
        view->Show(Jars()->ActiveJar(place).get());
        const float arrival = view->Play("Arrive");
        co_await WaitForSeconds(arrival);
    }
}

void ZivozirJarPomblePopup::Affirmative() {
    // The state is kept from before the base call below, so the later check doesn't depend on what
    // that call does to the popup or the model.
    const ModelState state = Jars() ? Jars()->CurrentState() : ModelState::INACTIVE;
    const TimeSpan now = Clock::Current().Monotonic();
    if (state == ModelState::OPTIN) {
        Jars()->OptIn();
        joined = now;
        // Skips the base method, so this tap only turns the invitation into the view of the jars.
        return Initialize();
    }
    // Ignores a double tap, as the button does something else once the player has joined.
    constexpr float doubleTap = 0.5f;
    // If the player joined at 10.0 seconds, a tap at 10.3 is ignored and one at 10.6 counts. A
    // player who had joined before the popup opened has no such delay, as joined is unset.
    if (joined && (now - *joined).TotalSeconds() < doubleTap)
        return;
    ZivozirJarPombleInfoPopup::Affirmative();
    if (state == ModelState::ACTIVE)
        Services::Event()->Dispatch<RequestPreLevelPopup>();
}

// If the popup hasn't yet replaced the full jars by new ones, does so at once.
void ZivozirJarPomblePopup::Close() {
    // Stops the routine first, so that it can't replace the same jars as the call below.
    progress.Stop();
    if (Jars() && Jars()->IsActive())
        Jars()->ReplaceCompletedJars();
    ZivozirJarPombleInfoPopup::Close();
}

// --- The results ---

void ZivozirJarPombleResultsPopup::Initialize() {
    const int32_t filled = Jars()->JarsCompleted();
    // Only exactly one jar takes the singular text; zero uses the general one.
    jarsFilled->SetText(Services::Translation()->Translate(filled == 1 ? "jars_result_one" : "jars_result", filled));
    // Takes the larger number, so the best is never below the result beside it: 7 jars against a
    // high score of 5 show 7.
    best->SetText(Services::Translation()->Translate("jars_best", std::max(filled, Jars()->JarsCompletedHighScore())));
    looks->Show(Jars()->NewHighScore() ? "record" : "usual");
    Jars()->MarkShown();
}

// --- Opening the popups ---

AbstractPopupUIFlow::Config ZivozirJarPombleUIFlow::PopupOfPhase() const {
    const auto jars = dynamic_cast<const ZivozirJarPombleModel *>(model);
    if (!jars || !jars->CanShowComponents())
        return nullptr;
    // Every visible phase but the results shares the main popup, which tells the invitation from
    // play by itself.
    const auto &popup = jars->CurrentState() == ModelState::RESULTS ? resultsPopupConfig : popupConfig;
    return popup ? popup->InstanceFor(jars->Id()) : nullptr;
}

void ZivozirJarPombleUIFlow::CreateQueue() {
    // Updates the event first, since its phase may have ended after the map was entered.
    if (const auto jars = dynamic_cast<ZivozirJarPombleModel *>(model))
        jars->Populate();
    Enqueue(PopupOfPhase());
}

// The event's popup in the map's sequence: comes when there is news.
class ZivozirJarPombleSequencedPopup final : public SequencedPopup {
public:
    bool IsDataValid(const Norvex::IContext *context) override {
        const auto jars = FindFirstAchievement<ZivozirJarPombleModel>();
        // The base conditions must hold as well as the event having news.
        return SequencedPopup::IsDataValid(context) && jars && jars->WantsToBeShown();
    }
    std::shared_ptr<Norvex::PopupConfig> CreatePopupConfig(const SequenceContext &) override {
        const auto jars = FindFirstAchievement<ZivozirJarPombleModel>();
        const auto flow = jars ? jars->GetComponent<ZivozirJarPombleUIFlow>() : nullptr;
        // Asks the event's own flow, so the sequence opens the same popup as the flow's queue
        // would. Unlike CreateQueue, this doesn't update the event first.
        return flow ? flow->PopupOfPhase() : nullptr;
    }

    static void Describe(TypeDescription<ZivozirJarPombleSequencedPopup> type) { type.Base<SequencedPopup>(); }
};
DESCRIBED_TYPE(ZivozirJarPombleSequencedPopup, "Tarrowby.ZivozirJarPombleSequencedPopup")
DESCRIBED_TYPE(ScriptableSequencedPopup<ZivozirJarPombleSequencedPopup>,
               "Tarrowby.ScriptableSequencedZivozirJarPomblePopup")

void ZivozirJarPomblePopupConfig::Describe(TypeDescription<ZivozirJarPomblePopupConfig> type) {
    type.Base<AchievementPopupConfig>();
}
void ZivozirJarPombleInfoPopup::Describe(TypeDescription<ZivozirJarPombleInfoPopup> type) { type.Base<BasePopup>(); }
void ZivozirJarPomblePopup::Describe(TypeDescription<ZivozirJarPomblePopup> type) {
    using Self = ZivozirJarPomblePopup;
    // Lists only the views; the running routine and the time of joining are left out, as they
    // belong to one showing.
    type.Base<ZivozirJarPombleInfoPopup>().Fields<&Self::jars, &Self::shelves, &Self::caption, &Self::looks>();
}
void ZivozirJarPombleResultsPopup::Describe(TypeDescription<ZivozirJarPombleResultsPopup> type) {
    using Self = ZivozirJarPombleResultsPopup;
    type.Base<ZivozirJarPombleInfoPopup>().Fields<&Self::jarsFilled, &Self::best, &Self::looks>();
}
void ZivozirJarPombleUIFlow::Describe(TypeDescription<ZivozirJarPombleUIFlow> type) {
    type.Base<AbstractQueuedPopupUIFlow>()
        .Fields<&ZivozirJarPombleUIFlow::popupConfig, &ZivozirJarPombleUIFlow::resultsPopupConfig>();
}
DESCRIBED_EVENT_POPUP(ZivozirJarPomblePopupConfig)
DESCRIBED_TYPE(ZivozirJarPombleInfoPopup, "Tarrowby.ZivozirJarPombleInfoPopup")
DESCRIBED_TYPE(ZivozirJarPomblePopup, "Tarrowby.ZivozirJarPomblePopup")
DESCRIBED_TYPE(ZivozirJarPombleResultsPopup, "Tarrowby.ZivozirJarPombleResultsPopup")
DESCRIBED_TYPE(ZivozirJarPombleUIFlow, "Tarrowby.ZivozirJarPombleUIFlow")

}
