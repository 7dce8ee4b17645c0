/*
 * Shows one live event as a row of debug controls and lets a tester push it from state to state.
 * UpdateUI redraws the row from the model that Bind stored. The buttons send requests to
 * GemServiceWrapper or to the model itself, and the callbacks lead back to UpdateUI, so a finished
 * request ends in a redraw. While the event is in progress, the row also holds one child item per
 * score, which reports clicks through a delegate. Bind draws nothing, so UpdateUI has to follow
 * it.
 */
#include "Game/EventKit/Gem/GemServiceWrapper.h"
#include "Game/EventKit/Gem/GemUtil.h"
#include "Game/EventKit/Gem/LegacyGemModel.h"
#include "Game/Teams/Gifts/GiftTestControls.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using Norvex::ServiceRef;

// One score of a live event. Each of its buttons adds the number that its own "onClick" names.
class GemEventScoreDebugItem final : public Component {
public:
    Delegate<void(int32_t delta)> OnIncreaseScore;

    void SetUI(const std::string &name, int32_t value, Delegate<void(int32_t delta)> onIncrease) {
        scoreName->SetText(name);
        scoreValue->SetText(ToText(value));
        OnIncreaseScore = std::move(onIncrease);
    }
    // Also disables the buttons: when the server answers, a new item with the new score replaces this one.
    void IncreaseScore(int32_t delta) {
        OnIncreaseScore(delta);
        for (const Ref<Button> &button : buttons)
            button->SetInteractable(false);
    }

    // IncreaseScore is described because the buttons' "onClick" refers to it by name; no code here
    // calls it directly.
    static void Describe(TypeDescription<GemEventScoreDebugItem> type) {
        using Self = GemEventScoreDebugItem;
        type.Base<Component>()
            .Fields<&Self::scoreName, &Self::scoreValue, &Self::buttons>()
            .Methods<&Self::IncreaseScore>();
    }

private:
    Ref<Label> scoreName, scoreValue;
    std::vector<Ref<Button>> buttons;
};
DESCRIBED_TYPE(GemEventScoreDebugItem, "Tarrowby.GemEventScoreDebugItem")

// A row for a LegacyGemModel, which a tester begins, counts up, completes and begins again.
class GemUserEventDebugItem final : public Component, public IGemUserEventDebugItem {
public:
    // Only stores the model. The texts and buttons stay as they were until the next UpdateUI.
    void Bind(IGemModel *newModel) override { model = newModel; }
    // Ignores its argument and draws the model given to Bind, so Bind must come first.
    void UpdateUI(IGemModel *) override { UpdateUI(); }
    void AdvanceState();
    void CollectRewards();

    static void Describe(TypeDescription<GemUserEventDebugItem> type);

protected:
    void OnCreated() override;

private:
    using State = GemUserEventState;
    using Ids = std::vector<std::string>;

    void UpdateUI();
    void ShowScores(LegacyGemModel &event);
    // Returns a callback that shows the event again after a change, whether that succeeded or failed.
    Action Redraw() {
        return {this, [this] { UpdateUI(); }};
    }
    // Null once the event has gone. For an event of another kind also null, and an error is logged.
    LegacyGemModel *Event() const;
    int64_t TimeLeft() const;

    Ref<Label> eventId, eventUuid, currentState;
    Ref<Button> advanceStateButton;
    Ref<Label> advanceStateLabel;
    Ref<GemEventScoreDebugItem> scoreItemTemplate;
    // Holds nothing but score items: ShowScores destroys every child of it on each redraw.
    Ref<Transform> scoreItemsContainer;
    Ref<Label> availableRewardText, collectedRewardText;
    Ref<Button> collectRewardButton;
    Ref<IGemModel> model;
};
DESCRIBED_TYPE(GemUserEventDebugItem, "Tarrowby.GemUserEventDebugItem")

void GemUserEventDebugItem::OnCreated() {
    // Both handlers are attached in code, which is why Describe lists no methods for this type.
    advanceStateButton->Clicked.Add(Delegate(this, &GemUserEventDebugItem::AdvanceState));
    collectRewardButton->Clicked.Add(Delegate(this, &GemUserEventDebugItem::CollectRewards));
}

LegacyGemModel *GemUserEventDebugItem::Event() const {
    auto *event = dynamic_cast<LegacyGemModel *>(model.Get());
    if (model && !event)
        Norvex::Services::GetLogger<GemUserEventDebugItem>().Error("Model is not BaseGemModel");
    return event;
}

// In milliseconds.
int64_t GemUserEventDebugItem::TimeLeft() const {
    // Reads the model unchecked, so callers first make sure that it is set. An end 1500 ms ahead
    // gives 1500; an end 200 ms ago gives max(0, -200) = 0, the same as an event without an end.
    const auto end = model->GemUserEvent()->EndsAt;
    return end ? std::max<int64_t>(0, int64_t((*end - ServersTime::Now()).TotalMilliseconds())) : 0;
}

void GemUserEventDebugItem::UpdateUI() {
    LegacyGemModel *const event = Event();
    if (!event)
        return;
    const Kelvane::GemSdk::GemUserEvent &stored = *event->GemUserEvent();
    eventId->SetText("id: " + stored.Id);
    eventUuid->SetText("uuid: " + stored.Uuid);
    currentState->SetText("state: " + NameOf(stored.State));
    // These cases must agree with the guard in AdvanceState, or the button would offer a step that
    // a click then refuses. A Rewarded event with 5000 ms left offers the reset; with 0 ms left it
    // falls through to "-".
    const std::string_view next = stored.State == State::Ready                        ? "Try start the event"
                                  : stored.State == State::InProgress                 ? "Try complete the event"
                                  : stored.State == State::Rewarded && TimeLeft() > 0 ? "Try reset"
                                                                                      : "-";
    advanceStateLabel->SetText(next);
    // The "-" doubles as the mark for "no step", so changing that text means changing it in both
    // places. This line also enables the button again after AdvanceState has disabled it.
    advanceStateButton->SetInteractable(next != "-");
    const Ids available = GemUtil::GetAvailableRewardIds(&stored);
    // Tells an event without any rewards from one whose rewards cannot be collected now. The first
    // shows the sentence, the second an empty list of ids, and the button is disabled by the next
    // line.
    availableRewardText->SetText(stored.Rewards ? Join(", ", available) : "No rewards to collect");
    collectRewardButton->SetInteractable(!available.empty());
    // Wipes the outcome of the last collection, which is why CollectRewards writes its own text
    // only after UpdateUI.
    collectedRewardText->SetText("-");
    ShowScores(*event);
}

void GemUserEventDebugItem::ShowScores(LegacyGemModel &event) {
    // Counts down from the last child, so with three children it visits 2, 1 and 0. The remaining
    // indexes stay right even if a child leaves the container at once.
    for (int i = scoreItemsContainer->ChildCount(); i-- > 0;)
        Destroy(scoreItemsContainer->Child(i)->Host());
    const Kelvane::GemSdk::GemUserEvent &stored = *event.GemUserEvent();
    // Comes after the clearing, so an event that has left InProgress loses its old score items.
    if (stored.State != State::InProgress || !stored.Scores)
        return;
    // The delegate outlives this loop, so it keeps its own copy of the name instead of a reference
    // to the map's entry.
    for (const auto &[name, value] : *stored.Scores)
        Instantiate(scoreItemTemplate, scoreItemsContainer.Get())
            ->SetUI(name, value, {this, [this, name = name](int32_t delta) {
                                      // Looks the event up again at the click instead of capturing
                                      // it, as the model may have gone since the item was made.
                                      if (LegacyGemModel *running = Event())
                                          running->IncrementScore(delta, name, Redraw(), Redraw());
                                  }});
}

void GemUserEventDebugItem::AdvanceState() {
    if (!model)
        return;
    const State state = model->GemUserEvent()->State;
    // Checks again at the click, as time has passed since the label was drawn. If a row drawn with
    // 2000 ms left is clicked 3 seconds later, TimeLeft gives 0 and no request is sent.
    if (state != State::Ready && state != State::InProgress && (state != State::Rewarded || TimeLeft() < 1))
        return;
    // Disabled before the request goes out, so that a second click cannot send another one. The
    // callbacks of each branch enable it again through UpdateUI where a step remains.
    advanceStateButton->SetInteractable(false);
    advanceStateLabel->SetText("loading");
    const ServiceRef<GemServiceWrapper> gems;
    if (state == State::Ready)
        gems->Start(*model, {this, [this](IGemModel &) { UpdateUI(); }},
                    {this, [this](IGemModel &, const std::exception_ptr &) { UpdateUI(); }});
    else if (state == State::InProgress)
        gems->Complete(*model, Redraw(), Redraw());
    else
        gems->Reset(*model, nullptr, Redraw(), Redraw());
}

void GemUserEventDebugItem::CollectRewards() {
    LegacyGemModel *const event = Event();
    if (!event)
        return;
    collectRewardButton->SetInteractable(false);
    // Both callbacks redraw first and write the outcome second. In the other order UpdateUI would
    // replace the ids or the failure with "-".
    event->CollectPendingReward({this,
                                 [this](const Ids &ids) {
                                     UpdateUI();
                                     collectedRewardText->SetText(Join(", ", ids));
                                 }},
                                {this, [this] {
                                     UpdateUI();
                                     collectedRewardText->SetText("failed to collect");
                                 }});
}

void GemUserEventDebugItem::Describe(TypeDescription<GemUserEventDebugItem> type) {
    using Self = GemUserEventDebugItem;
    // The model is left out of the fields, as it arrives at run time through Bind.
    type.Base<Component>()
        .Fields<&Self::eventId, &Self::eventUuid, &Self::currentState, &Self::advanceStateButton,
                &Self::advanceStateLabel, &Self::scoreItemTemplate, &Self::scoreItemsContainer,
                &Self::availableRewardText, &Self::collectedRewardText, &Self::collectRewardButton>();
}

}
