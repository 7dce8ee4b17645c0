/*
 * Builds the menu page on which a tester loads the player's live events, goes through them with
 * sliders, and patches, resets or deletes them on the server. A fetch ends in a
 * GemModelsUpdatedEvent, whose handler fills the list of models and selects one; that in turn
 * selects its first player and fills the text rows. The change buttons read those rows back, so
 * they are input as well as output. Once a change has gone through, the events are fetched again.
 * Rewarded events come by their own request and have a separate selection.
 */
#include "Game/Debug/IDebugService.h"
#include "Game/EventKit/Flow/IEventControllers.h"
#include "Game/EventKit/Gem/GemServiceWrapper.h"
#include "Game/EventKit/Gem/IGemModel.h"
#include "Game/EventKit/Utilities/WidgetUtils.h"
#include "Game/Profile/PlayerProfileUtil.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/LiveEvents/GemEvents.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Desktop/DesktopSlider.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Json.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

using namespace Norvex;
using namespace Kelvane::GemSdk;

// --- Texts ---

static std::string TimeText(const GemTime &time) { return time ? ToText(time->ToLocal(), "MM/dd/yyyy HH:mm:ss") : ""; }

static std::string Indented(const Value &tree) { return Json::Stringify(tree, true); }

// Missing scores give an empty object, which TypedScores can read back from the row.
static Dictionary TreeOf(const ScoreMap *scores) {
    const Dictionary tree;
    if (scores)
        for (const auto &[name, score] : *scores)
            tree.Set(name, score);
    return tree;
}

// A time that isn't set becomes null in the text, and an event without rewards gives an empty
// object.
static std::string StringifyGemUserEventRewardDict(const GemUserEvent &event) {
    const Dictionary rewards;
    if (event.Rewards)
        for (const auto &[id, reward] : *event.Rewards)
            rewards.Set(id, Dictionary{{"claimed", reward.Claimed},
                                       {"awardedAt", reward.AwardedAt ? TimeText(reward.AwardedAt) : Value()},
                                       {"claimedAt", reward.ClaimedAt ? TimeText(reward.ClaimedAt) : Value()}});
    return Indented(rewards);
}

// Null for a text that is no JSON object.
static Dictionary ParseObject(const std::string &text) {
    try {
        const Value tree = Json::Parse(text);
        // Valid JSON of another kind, such as [1] or 5, is refused in the same way as a syntax
        // error.
        return tree.IsDictionary() ? tree.AsDictionary() : nullptr;
    } catch (const JsonError &) {
        return nullptr;
    }
}

// The change that sets the event back to its beginning. Null for an event that doesn't say how long it runs.
static Dictionary ResetBody(const GemUserEvent &event, const Dictionary &scores) {
    if (!event.EndsAt || !event.CreatedAt || !event.Event || !event.Event->Timing || !event.Event->Timing->Duration)
        return nullptr;
    // The start isn't taken from the event but counted back from its end. With an end at
    // 1700000000 s and a duration of 3600 s, "startsAt" becomes 1699996400000 ms.
    const double duration = event.Event->Timing->Duration->TotalSeconds();
    const int64_t end = event.EndsAt->UnixSeconds();
    const Dictionary rewards;
    // Each reward keeps its id and becomes unclaimed. The times of awarding and claiming are left
    // out.
    if (event.Rewards)
        for (const auto &[id, reward] : *event.Rewards)
            rewards.Set(id, Dictionary{{"claimed", false}});
    // The server gets milliseconds, while the times above are in seconds, hence the factors of
    // 1000. The end stays as it was, so a reset gives the player no extra time.
    const Dictionary body{{"eventId", event.Id},
                          {"startsAt", (double(end) - duration) * 1000},
                          {"scores", scores},
                          {"createdAt", event.CreatedAt->UnixSeconds() * 1000},
                          {"state", "Ready"},
                          {"endsAt", end * 1000},
                          {"data", Dictionary()},
                          {"userId", PlayerProfileUtil::LocalPlayerId()},
                          {"updatedAt", DateTimeUtil::GetUnixTimeInMilliseconds()},
                          {"rewards", rewards},
                          {"eventUUID", event.Uuid}};
    return {{"userEvent", body}};
}

// --- Menu page ---

// Shows the player's live events as their server has them, the players of a race, and their scores. All of that can be
// changed there, too.
class GemDebugMenuComponent final : public Target {
public:
    static constexpr std::string_view DEBUG_ON_STANDBY = "On Standby";
    static constexpr std::string_view DEBUG_GET_GEM_MODELS = "Getting Gem Models... please wait";
    static constexpr std::string_view DEBUG_GET_GEM_MODELS_TO_DELETE = "Getting Gem Models to Delete... please wait";

    // The rows' callbacks capture `this` and references to the Selection members, so the component
    // must stay at one address for as long as the page can be used.
    explicit GemDebugMenuComponent(const DebugForm &page);
    // Forgets the events. The page stays, and its rows do nothing.
    void Dispose();

private:
    // A slider over a list, and its label.
    struct Selection {
        // Set by the slider before its `select` function runs, and by Show.
        int32_t index = 0;
        // The slider can't be used while this is 0, as it is until the first Show.
        int32_t count = 0;
        std::string label;
        DebugRow row;

        void Show(int32_t newIndex, int32_t newCount, std::string newLabel);
    };

    void AddSelection(const DebugForm &page, Selection &selection, std::string_view caption,
                      void (GemDebugMenuComponent::*select)(int32_t index));
    void Report(std::string_view text) const { debugText.Show(text); }
    void ReportAnswer(std::string_view text) const;

    void OnGetGemUserEvents();
    void FetchAfter(std::string_view result);
    void OnGemModelsUpdatedEvent(GemModelsUpdatedEvent &event);
    void UpdateAllGemEventIndexSlider(int32_t index);
    void UpdateUserIndexSlider(int32_t index);
    void ShowPvpUser(const GemUserEvent &event, int32_t index);
    void ClearPvpControls() const;
    // The scores that are typed. If they can't be read, tells the tester so and returns null.
    Dictionary TypedScores() const;

    void OnPatchUserButton();
    void OnAddFakePvpUserButton();
    void OnAddFakePvpUserSuccess(const GemUserEventPvpGroup &group);
    void OnResetEventButton();
    // Sends the body made by ResetBody. Serves both the selected event and the selected rewarded
    // one.
    void PutGemUserEvent(const GemUserEvent &event, const Dictionary &scores);
    void OnDeleteEventButton();

    void OnGetRewardedGemUserEventsButton();
    void OnGetRewardedGemUserEventsSuccess(const GemServiceWrapper::EventList &events);
    void UpdateRewardedGemUserEventIndexSlider(int32_t index);
    void OnResetRewardedGemUserEvent();

    void OnClickDeleteAllGemEventsAndGsReset() const;

    // The last result, which is shown again once the events have been updated.
    std::string resultToKeep;
    // The event that the player rows and the change buttons work on. Null until a fetch has
    // brought one, and again after Dispose.
    Ref<IGemModel> currentGemModel;
    // In the order of the events slider: its position is an index into this list.
    std::vector<Ref<IGemModel>> currentGemModels;
    // The ids of the players in each event's group, by the event's uuid. The player himself is the first.
    std::map<std::string, std::vector<std::string>> currentGemModelsPvpPlayerIdsDict;
    // The event that "Reset Rewarded" sends. Null until rewarded events have been loaded, and
    // again after Dispose.
    GemUserEventPtr currentRewardedGemUserEvent;
    GemServiceWrapper::EventList currentRewardedGemUserEvents;

    // Positions in currentGemModels, in the player ids of the current event, and in
    // currentRewardedGemUserEvents.
    Selection events, players, rewardedEvents;
    DebugRow debugText, refreshedTimestamp;
    DebugRow gemEventCategory, gemEventId, gemEventUuid, gemUserEventState, gemEventStartedAt, gemEventEndsAt;
    DebugRow gemEventUserPlayerId, gemEventUserScoresText, gemEventUserBucketIdText, gemEventUserStateDataText,
        gemEventUserRewardsText;
    // Has rows for the fields of the selected model, so it must be rebuilt whenever another one is
    // selected.
    DebugPart customDebuggableControls;
    DebugRow gemEventPatchUserButton, gemEventAddFakeUserButton;
    DebugRow rewardedGemEventMetadata, gemEventResetRewardedButton;
};

// The page of the developers' menu for live events. The server's answers still arrive when the menu has closed.
class GemDebugMenuWidget final : public AbstractDebugMenuWidget {
public:
    void BindOrGenerateUI(DebugForm &page) override {
        // Building the page again replaces the component, and with it everything that was loaded.
        gemDebugMenuComponent = std::make_unique<GemDebugMenuComponent>(page);
    }

    static void Describe(TypeDescription<GemDebugMenuWidget> type) {
        type.Base<AbstractDebugMenuWidget>().Mark(DebugMenuWidgetAttribute{"Gem"});
    }

protected:
    // The component is emptied but not destroyed, because callbacks of its rows still point to it.
    void OnDebugMenuClosed() override { gemDebugMenuComponent->Dispose(); }

private:
    std::unique_ptr<GemDebugMenuComponent> gemDebugMenuComponent;
};
DESCRIBED_TYPE(GemDebugMenuWidget, "Tarrowby.GemDebugMenuWidget")

void GemDebugMenuComponent::Selection::Show(int32_t newIndex, int32_t newCount, std::string newLabel) {
    // These are set before the refresh below, because the row reads all three through the
    // callbacks given in AddSelection.
    index = newIndex;
    count = newCount;
    label = std::move(newLabel);
    // The upper limit changes with the list, so it is set on the slider itself. A list of 5 gives
    // positions 0 to 4.
    if (row)
        row.Object()->GetComponentInChildren<DesktopSlider>(true)->SetLimits(0, count - 1);
    row.Refresh();
}

// Ties a slider to a Selection and to the method that shows the chosen entry. The callbacks keep
// `selection` by reference, so it must be a member and not a local variable.
void GemDebugMenuComponent::AddSelection(const DebugForm &page, Selection &selection, std::string_view caption,
                                         void (GemDebugMenuComponent::*select)(int32_t index)) {
    selection.label = caption;
    selection.row = page.Slider(
        caption, [&selection] { return selection.index; },
        [this, &selection, select](int32_t index) {
            // Stored before `select` is called, because the methods for events and rewarded events
            // take the position in their label from it. Moved to 2 of 0 to 4, the slider then
            // reads "Event 2/4".
            selection.index = index;
            (this->*select)(index);
        },
        {.name = std::string(caption),
         .from = 0,
         .usable = [&selection] { return selection.count > 0; },
         .caption = [&selection] { return selection.label; }});
}

GemDebugMenuComponent::GemDebugMenuComponent(const DebugForm &page) {
    constexpr float jsonHeight = 96;
    debugText = page.Field("Debug Text", {.height = jsonHeight});
    refreshedTimestamp = page.Field("Refreshed Timestamp");
    ReportAnswer(DEBUG_ON_STANDBY);
    page.Button("Get Event Model Instances", [this] { OnGetGemUserEvents(); });

    const auto event = page.AddChildBox("Event");
    AddSelection(event, events, "Events Slider", &GemDebugMenuComponent::UpdateAllGemEventIndexSlider);
    gemEventCategory = event.Field("Event Category");
    gemEventId = event.Field("Event Id");
    gemEventUuid = event.Field("Event uuid");
    gemUserEventState = event.Field("Event State");
    gemEventStartedAt = event.Field("Event StartedAt");
    gemEventEndsAt = event.Field("Event EndsAt");

    const auto player = page.AddChildBox("Player");
    AddSelection(player, players, "Players Slider", &GemDebugMenuComponent::UpdateUserIndexSlider);
    gemEventUserPlayerId = player.Field("Player Id");
    gemEventUserScoresText = player.Field("Scores Data", {.height = jsonHeight});
    gemEventUserBucketIdText = player.Field("Bucket Id");
    gemEventUserStateDataText = player.Field("State Data", {.height = jsonHeight});
    gemEventUserRewardsText = player.Field("Rewards Data", {.height = jsonHeight});
    // The rows hold the model they were built for and not `this`, and test it again each time they
    // ask for the object. With no event selected, the foldout has no rows.
    customDebuggableControls = player.Foldout("Custom Data").Part([this](const DebugForm &rows) {
        if (const Ref<IGemModel> model = currentGemModel)
            WidgetUtils::AddDebuggableControlsForObject(rows,
                                                        [model] { return model ? Instance::Of(*model) : Instance(); });
    });
    gemEventPatchUserButton = player.Button("PatchUser", [this] { OnPatchUserButton(); });
    gemEventAddFakeUserButton = player.Button("AddFakeUser", [this] { OnAddFakePvpUserButton(); });
    // Both buttons are for Pvp events. UpdateUserIndexSlider shows them when such an event is
    // selected.
    gemEventPatchUserButton.SetShown(false);
    gemEventAddFakeUserButton.SetShown(false);
    player.Button("Reset", [this] { OnResetEventButton(); });
    player.Button("Delete", [this] { OnDeleteEventButton(); });

    const auto rewarded = page.AddChildBox("Rewarded events");
    rewarded.Button("Get Rewarded GemUserEvents", [this] { OnGetRewardedGemUserEventsButton(); });
    AddSelection(rewarded, rewardedEvents, "Rewarded Events Slider",
                 &GemDebugMenuComponent::UpdateRewardedGemUserEventIndexSlider);
    rewardedGemEventMetadata = rewarded.Field("Rewarded Metadata", {.height = jsonHeight});
    // Hidden until an answer holds at least one rewarded event.
    rewardedEvents.row.SetShown(false);
    rewardedGemEventMetadata.SetShown(false);
    gemEventResetRewardedButton = rewarded.Button("Reset Rewarded", [this] { OnResetRewardedGemUserEvent(); });

    page.Button("Delete All Active Gem Event Model Instances and Gs Reset",
                [this] { OnClickDeleteAllGemEventsAndGsReset(); });
}

void GemDebugMenuComponent::Dispose() {
    // The buttons that change a single event test currentGemModel or currentRewardedGemUserEvent
    // first, so a click after this changes nothing on the server.
    currentGemModel = nullptr;
    currentGemModels.clear();
    currentGemModelsPvpPlayerIdsDict.clear();
    currentRewardedGemUserEvent = nullptr;
    currentRewardedGemUserEvents.clear();
}

static void ShowNow(const DebugRow &timestamp) { timestamp.Show(ToText(DateTimeUtil::GetUnixTime())); }

// Also stamps the time, so the tester can tell a new answer from an old one with the same text.
void GemDebugMenuComponent::ReportAnswer(std::string_view text) const {
    Report(text);
    ShowNow(refreshedTimestamp);
}

// --- The events ---

void GemDebugMenuComponent::OnGetGemUserEvents() { FetchAfter({}); }

// Without a new fetch, the game would go on from the event as it was, and undo the change.
void GemDebugMenuComponent::FetchAfter(std::string_view result) {
    // An empty result means a plain fetch, which has nothing to tell yet but that it is waiting.
    result.empty() ? Report(DEBUG_GET_GEM_MODELS) : ReportAnswer(result);
    // OnGemModelsUpdatedEvent writes the standby text first, which would wipe the result of a
    // change, and then puts this copy back. A plain fetch stores an empty text, so that an older
    // result doesn't return.
    resultToKeep = result;
    // Registered before the fetch is set off, so that an update which is sent at once isn't
    // missed. The handler is for one dispatch, so each fetch registers it again.
    Services::Event()->OnNextDispatch<GemModelsUpdatedEvent>(this, &GemDebugMenuComponent::OnGemModelsUpdatedEvent);
    // RefreshEventModelInstanceManagers may wait before it fetches the events. After a change (`result` isn't empty)
    // that would be too late: a level won meanwhile would undo the change.
    if (result.empty())
        ServiceRef<IEventModelInstanceManager>()->RefreshEventModelInstanceManagers();
    else
        Services::Event()->Dispatch<GemModelTerminatedEvent>();
}

static std::vector<Ref<IGemModel>> GemModelsOf(const GemModelsUpdatedEvent &event) {
    std::vector<Ref<IGemModel>> models;
    // Models that are no IGemModel are left out, so a position in the result may differ from that
    // in the event.
    for (IEventModel *model : event.GemModelsUpdated)
        if (auto *gem = dynamic_cast<IGemModel *>(model))
            models.emplace_back(gem);
    return models;
}

void GemDebugMenuComponent::OnGemModelsUpdatedEvent(GemModelsUpdatedEvent &event) {
    ReportAnswer(DEBUG_ON_STANDBY);
    currentGemModels = GemModelsOf(event);
    // The event that was selected stays selected if its model is in the new list: found in third
    // place, it gives index 2. Otherwise the slider goes back to 0, which with an empty list leads
    // to the report that there is no model.
    const auto shown = std::ranges::find(currentGemModels, currentGemModel);
    const bool isThere = currentGemModel && shown != currentGemModels.end();
    UpdateAllGemEventIndexSlider(isThere ? int32_t(shown - currentGemModels.begin()) : 0);
    if (!resultToKeep.empty())
        Report(resultToKeep);
}

void GemDebugMenuComponent::UpdateAllGemEventIndexSlider(int32_t index) {
    // The size is taken as a signed number to compare it with the index. An empty list and an
    // entry that is null both end in the branch below.
    IGemModel *const model = index < std::ssize(currentGemModels) ? currentGemModels[size_t(index)].Get() : nullptr;
    if (!model) {
        Report(Format("UpdateAllGemEventIndexSlider but no gemModel exist for index: {0}", index));
        for (const DebugRow &row :
             {gemEventId, gemEventUuid, gemEventStartedAt, gemEventEndsAt, gemEventUserScoresText})
            row.Show("");
        return;
    }
    // Labels count from 0, as the slider does: three events run from "Event 0/2" to "Event 2/2".
    const int32_t last = int32_t(currentGemModels.size()) - 1;
    // After a fetch, the caption may be wrong until the slider is moved: events.index is still the old position here.
    events.Show(index, last + 1, Format("Event {0}/{1}", std::min(events.index, last), last));
    currentGemModel = model;
    const GemUserEvent &event = *model->GemUserEvent();
    gemEventCategory.Show(NameOf(event.Category()));
    gemEventId.Show(event.Id);
    gemEventUuid.Show(event.Uuid);
    gemUserEventState.Show(NameOf(event.State));
    gemEventStartedAt.Show(TimeText(event.StartedAt));
    gemEventEndsAt.Show(TimeText(event.EndsAt));
    // This relies on the order of the states in the enum: the players of a group are read only for
    // states after AwaitingGroup. ShowPvpUser draws the same line.
    if (event.Category() == GemEventCategory::Pvp && event.State > GemUserEventState::AwaitingGroup && event.Pvp) {
        std::vector<std::string> ids;
        // Without a group the list stays empty but is stored all the same, which ShowPvpUser
        // reports as having no valid users.
        if (const GemUserEventPvpGroup *group = event.Pvp->GetUserGroup())
            for (const auto &[id, user] : group->Users)
                ids.push_back(id);
        // False sorts before true, so the pair puts the player himself first and the others after
        // him by id. For the player "m", the ids "b", "m", "z" become "m", "b", "z". The fixed
        // order also keeps slider positions steady between fetches with the same players.
        std::ranges::sort(ids, {}, [self = PlayerProfileUtil::LocalPlayerId()](const std::string &id) {
            return std::pair(id != self, id);
        });
        currentGemModelsPvpPlayerIdsDict[event.Uuid] = std::move(ids);
    }
    // Another event has other players, so the old position of the players slider means nothing
    // here.
    UpdateUserIndexSlider(0);
}

// --- Players and scores ---

void GemDebugMenuComponent::UpdateUserIndexSlider(int32_t index) {
    // An answer to a patch or a new fake player may arrive after Dispose, when there is no event
    // left to show.
    if (!currentGemModel)
        return gemEventUserScoresText.Show("currentGemModel is null, cannot evaluate score text value");
    const GemUserEvent &event = *currentGemModel->GemUserEvent();
    const bool isPvp = event.Category() == GemEventCategory::Pvp;
    // Must come before the switch: it brings back what ClearPvpControls may have hidden for an
    // earlier event, and ShowPvpUser may then hide it again.
    for (const DebugRow &row :
         {players.row, gemEventPatchUserButton, gemEventAddFakeUserButton, gemEventUserBucketIdText})
        row.SetShown(isPvp);
    // Emptied first, because the buttons take the id from this row. If no player can be shown
    // below, OnPatchUserButton then finds no id and refuses.
    gemEventUserPlayerId.Show("");
    customDebuggableControls.Rebuild();
    switch (event.Category()) {
    case GemEventCategory::Solo:
        return Report("Cannot handle solo event category");
    case GemEventCategory::Pvp:
        return ShowPvpUser(event, index);
    // Here the local player is the only one, with scores, data and rewards on the event itself, so
    // the index isn't used.
    case GemEventCategory::Offline:
        gemEventUserPlayerId.Show(PlayerProfileUtil::LocalPlayerId());
        gemEventUserScoresText.Show(Indented(event.Scores ? Value(TreeOf(event.Scores.get())) : Value()));
        gemEventUserStateDataText.Show(event.Data ? Indented(event.Data) : "");
        gemEventUserRewardsText.Show(StringifyGemUserEventRewardDict(event));
        return Report(DEBUG_ON_STANDBY);
    }
    // The cases above all return, so this is reached only by a category that has no case.
    throw OutOfRangeError("A live event has an unknown category");
}

void GemDebugMenuComponent::ShowPvpUser(const GemUserEvent &event, int32_t index) {
    if (event.State <= GemUserEventState::AwaitingGroup) {
        ClearPvpControls();
        return Report("Cannot update ScoresAndTextIndexSlider as this event is not InProgress/Completed!");
    }
    // The ids come from the list that UpdateAllGemEventIndexSlider stored, so that a slider
    // position means the same player until the event is selected again.
    const auto known = currentGemModelsPvpPlayerIdsDict.find(event.Uuid);
    if (known == currentGemModelsPvpPlayerIdsDict.end() || known->second.empty()) {
        ClearPvpControls();
        return Report("Cannot update ScoresAndTextIndexSlider as " + event.Uuid + " does not have valid users!");
    }
    const std::vector<std::string> &ids = known->second;
    const int32_t last = int32_t(ids.size()) - 1;
    if (index < 0 || index > last)
        return Report("Invalid index! Try moving the player slider to a different index");
    const std::string &id = ids[size_t(index)];
    players.Show(index, last + 1, Format("Player {0}/{1}", index, last));
    gemEventUserPlayerId.Show(id);
    // The player's data is looked up in the group each time, since the group may have been
    // replaced after the ids were stored.
    const GemUserEventPvpGroup *group = event.Pvp ? event.Pvp->GetUserGroup() : nullptr;
    const GemUserEventPvpUser *user = group ? group->Users.Find(id) : nullptr;
    // A player who isn't found in the group, or has no scores, is shown as an empty object.
    gemEventUserScoresText.Show(Indented(TreeOf(user ? user->Scores.get() : nullptr)));
    gemEventUserBucketIdText.Show(event.Pvp ? event.Pvp->BucketId : "");
    gemEventUserStateDataText.Show(user && user->Data ? Indented(user->Data) : "");
    // Rewards are kept on the local player's own event and not in the group, so there is nothing
    // to show for the others.
    gemEventUserRewardsText.Show(id == PlayerProfileUtil::LocalPlayerId() ? StringifyGemUserEventRewardDict(event)
                                                                          : "Cannot see reward data of other users!");
    Report(DEBUG_ON_STANDBY);
}

// Hides what needs a player and empties the texts, so that nothing from the event shown before is
// left. The next UpdateUserIndexSlider for a Pvp event shows the rows again.
void GemDebugMenuComponent::ClearPvpControls() const {
    for (const DebugRow &row : {players.row, gemEventPatchUserButton, gemEventAddFakeUserButton})
        row.SetShown(false);
    for (const DebugRow &row :
         {gemEventUserScoresText, gemEventUserBucketIdText, gemEventUserStateDataText, gemEventUserRewardsText})
        row.Show("");
}

Dictionary GemDebugMenuComponent::TypedScores() const {
    const Dictionary scores = ParseObject(gemEventUserScoresText.Text());
    if (!scores)
        Report("Unable to parse current user's score string, check syntax or values");
    return scores;
}

void GemDebugMenuComponent::OnPatchUserButton() {
    // Taken from the row and not from the slider, so an id that the tester has typed is the one
    // that is patched.
    const std::string id = gemEventUserPlayerId.Text();
    if (id.empty() || !currentGemModel || !currentGemModel->GemUserEvent()->Pvp)
        return Report("currentGemUserEventPvpUserPlayerId is null! Need to first have some InProgress gem pvp event "
                      "before attempting to patch user");
    // TypedScores has already told the tester what is wrong, so there is no second report here.
    const Dictionary scores = TypedScores();
    if (!scores)
        return;
    // Scores and state data are sent together, so both rows must hold a JSON object even if just
    // one was edited.
    const Dictionary data = ParseObject(gemEventUserStateDataText.Text());
    if (!data)
        return Report("Unable to parse current user's user state string, check syntax or values");
    const GemUserEvent &event = *currentGemModel->GemUserEvent();
    ServiceRef<GemServiceWrapper>()->PatchPvpUser(nullptr, event.Id, event.Pvp->GroupId, id,
                                                  {{"scores", scores}, {"data", data}},
                                                  {this,
                                                   [this](const GemUserEventPvpGroup &) {
                                                       UpdateUserIndexSlider(players.index);
                                                       // Of this call only the timestamp lasts, because the
                                                       // fetch on the next line replaces the text at once.
                                                       ReportAnswer(DEBUG_ON_STANDBY);
                                                       OnGetGemUserEvents();
                                                   }},
                                                  {this, [this] { ReportAnswer("PatchPvpUser failed"); }});
}

void GemDebugMenuComponent::OnAddFakePvpUserButton() {
    // The end of the map stands for two cases, no selected event and no stored players for it. The
    // test below therefore also guards the use of currentGemModel that follows it.
    const auto known = currentGemModel ? currentGemModelsPvpPlayerIdsDict.find(currentGemModel->GemUserEvent()->Uuid)
                                       : currentGemModelsPvpPlayerIdsDict.end();
    if (known == currentGemModelsPvpPlayerIdsDict.end() || !currentGemModel->GemUserEvent()->Pvp)
        return Report("Couldn't get current users from active gemUuid, cannot attempt to add fake pvp user");
    const std::string id = gemEventUserPlayerId.Text();
    // Players in a group are told apart by id, so a new one needs an id of its own. The row starts
    // with the id of the player who is shown, so the tester has to type another first.
    if (std::ranges::count(known->second, id))
        return Report("Users already contains this PlayerId, try typing a different string in the Player Id text field "
                      "and press the AddFakeUser button again");
    // The new player starts with the scores in the row, which are those of the player shown unless
    // they were edited. His state data starts empty.
    const Dictionary scores = TypedScores();
    if (!scores)
        return;
    const GemUserEvent &event = *currentGemModel->GemUserEvent();
    ServiceRef<GemServiceWrapper>()->AddFakePvpUser(nullptr, event.Id, event.Pvp->GroupId,
                                                    {{"userId", id}, {"scores", scores}, {"data", Dictionary()}},
                                                    {this, &GemDebugMenuComponent::OnAddFakePvpUserSuccess},
                                                    {this, [this] { ReportAnswer("AddFakePvpUserFail failed"); }});
}

void GemDebugMenuComponent::OnAddFakePvpUserSuccess(const GemUserEventPvpGroup &group) {
    // Puts the group from the answer into the local event, so that the rows show it before the
    // fetch is done. The event may be gone by now, if the menu was closed meanwhile.
    if (const auto pvp = currentGemModel ? currentGemModel->GemUserEvent()->Pvp : nullptr)
        pvp->Groups[pvp->GroupId] = group;
    // The new player isn't on the slider yet. His id is added when the fetch below selects the
    // event again and rebuilds the list of ids.
    UpdateUserIndexSlider(players.index);
    ReportAnswer(DEBUG_ON_STANDBY);
    OnGetGemUserEvents();
}

// --- Resetting and deleting events ---

void GemDebugMenuComponent::OnResetEventButton() {
    if (!currentGemModel)
        return Report("No gem user event defined to reset! Tap GetUserEvents first to get events available to reset");
    const Dictionary typed = TypedScores();
    if (!typed)
        return;
    // The names come from the row and each value becomes 0: {"points": 120, "laps": 3} is sent as
    // {"points": 0, "laps": 0}. The typed numbers don't matter, but a name that was removed from
    // the text is missing from the reset.
    const Dictionary scores;
    for (const auto &[name, score] : typed)
        scores.Set(name, 0);
    PutGemUserEvent(*currentGemModel->GemUserEvent(), scores);
}

void GemDebugMenuComponent::PutGemUserEvent(const GemUserEvent &event, const Dictionary &scores) {
    // ResetBody gives null for an event without an end, a creation time or a duration. In that
    // case no request is sent.
    if (const Dictionary body = ResetBody(event, scores))
        ServiceRef<GemServiceWrapper>()->PutGemUserEvent(
            nullptr, PlayerProfileUtil::LocalPlayerId(), event.Uuid, body,
            {this, [this](const GemUserEventPtr &) { FetchAfter("OnResetPutSuccess success"); }},
            {this, [this] { ReportAnswer("OnResetPutFail failed"); }});
}

void GemDebugMenuComponent::OnDeleteEventButton() {
    if (!currentGemModel)
        return Report("No gem user event defined to delete! Tap GetUserEvents first to get events available to reset");
    // The fetch follows whether or not the event was deleted; the text that is kept tells which it
    // was.
    ServiceRef<GemServiceWrapper>()->DeleteUserEvent(
        *currentGemModel,
        {this, [this](bool isDeleted) { FetchAfter(Format("DeleteUserEvent success: {0}", isDeleted)); }});
}

// --- Rewarded events ---

void GemDebugMenuComponent::OnGetRewardedGemUserEventsButton() {
    // Asks just for events in the state Rewarded. The answer has its own list, so the events
    // loaded above and their selection stay as they are.
    ServiceRef<GemServiceWrapper>()->GetUserEvents(
        {GemUserEventState::Rewarded}, {this, &GemDebugMenuComponent::OnGetRewardedGemUserEventsSuccess},
        {this, [this] { ReportAnswer("OnRewardedGemUserEventsFail failed"); }});
}

void GemDebugMenuComponent::OnGetRewardedGemUserEventsSuccess(const GemServiceWrapper::EventList &rewarded) {
    ReportAnswer(DEBUG_ON_STANDBY);
    rewardedEvents.row.SetShown(!rewarded.empty());
    rewardedGemEventMetadata.SetShown(!rewarded.empty());
    if (rewarded.empty())
        return;
    // Kept as a copy, because the slider goes on choosing from it after this call.
    currentRewardedGemUserEvents = rewarded;
    UpdateRewardedGemUserEventIndexSlider(0);
}

void GemDebugMenuComponent::UpdateRewardedGemUserEventIndexSlider(int32_t index) {
    const int32_t last = int32_t(currentRewardedGemUserEvents.size()) - 1;
    // Covers the empty list too: `last` is then -1, and even index 0 is beyond it.
    if (index > last) {
        Report(Format("UpdateRewardedGemUserEventIndexSlider but no gemUserEvent exists for index: {0}", index));
        rewardedGemEventMetadata.Show("");
        return gemEventResetRewardedButton.SetShown(false);
    }
    rewardedEvents.Show(index, last + 1, Format("Rewarded Event {0}/{1}", std::min(rewardedEvents.index, last), last));
    currentRewardedGemUserEvent = currentRewardedGemUserEvents[size_t(index)];
    const GemUserEvent &event = *currentRewardedGemUserEvent;
    rewardedGemEventMetadata.Show(Format("Category: {0}, Id: {1}, Uuid: {2}, State: {3}", NameOf(event.Category()),
                                         event.Id, event.Uuid, NameOf(event.State)));
    // Compared with the server's time and not with the clock of the device. A reset keeps the end
    // of the event, so one that is already over would gain nothing from it.
    const bool isOver = event.EndsAt && *event.EndsAt < ServersTime::Now();
    // An event without an end gets no button either, as ResetBody can't work out its start. It
    // isn't logged below, because it doesn't count as over.
    gemEventResetRewardedButton.SetShown(event.EndsAt && !isOver);
    if (isOver)
        Console::Log("GemDebugMenuComponent will not show gemEventResetRewardedButton for " + event.Id +
                     " since rewarded event is time expired");
}

void GemDebugMenuComponent::OnResetRewardedGemUserEvent() {
    Console::Log("OnResetRewardedGemUserEvent Attempt reset");
    if (!currentRewardedGemUserEvent)
        return Report("No gem user event defined to reset! Tap GetRewardedGemUserEvents first to get events available "
                      "to reset");
    // The page has no row for the scores of rewarded events, so an empty object is sent, where
    // OnResetEventButton sends each name with 0.
    PutGemUserEvent(*currentRewardedGemUserEvent, Dictionary());
}

// --- Deleting all events ---

// Deletes one event after the other, from the end of the list.
static Routine OnGemModelsUpdatedEventToDeleteRoutine(std::vector<Ref<IGemModel>> models, DebugRow debugText) {
    // The routine runs over many frames, so its parameters are taken by value: it can't rely on
    // anything of the caller still being there.
    const ServiceRef<GemServiceWrapper> gems;
    // The last entry is removed in the head of the loop, so that `continue` drops a null entry as
    // well and the loop always gets shorter.
    for (; !models.empty(); models.pop_back()) {
        if (!models.back())
            continue;
        // Copied before the request, so that the callback needn't touch the model once it has been
        // deleted.
        const std::string id = models.back()->GemUserEvent()->Id;
        // Shared between the routine and the callback, which captures a copy of the pointer.
        const auto isDone = std::make_shared<bool>(false);
        debugText.Show("Waiting to delete " + id + "...");
        gems->DeleteUserEvent(*models.back(), [=](bool isDeleted) {
            debugText.Show((isDeleted ? "Successfully deleted " : "Did not delete ") + id);
            *isDone = true;
        });
        // The next deletion starts only after the answer to this one. An answer of false counts
        // too, so one event that can't be deleted doesn't hold up the rest.
        while (!*isDone)
            co_await NextFrame();
    }
    debugText.Show("All Gem Models attempted to be deleted, now executing GS Reset");
    // Comes last, when an answer is in for each event. It also runs if some weren't deleted, or if
    // there were none to begin with.
    ServiceRef<IDebugService>()->DoGsReset();
}

// The deletion goes on after the menu has closed, so its callbacks capture copies of two rows, but not `this`.
void GemDebugMenuComponent::OnClickDeleteAllGemEventsAndGsReset() const {
    Report(DEBUG_GET_GEM_MODELS_TO_DELETE);
    // As in FetchAfter, the handler is registered before the refresh below is asked for. It is
    // given no `this`, so it works without the component.
    Services::Event()->OnNextDispatch<GemModelsUpdatedEvent>(
        [text = debugText, timestamp = refreshedTimestamp](GemModelsUpdatedEvent &event) {
            text.Show("Gem Models to delete received, beginning deletion... please wait");
            ShowNow(timestamp);
            // GemModelsOf makes a list of its own, because the routine goes on after this handler,
            // and with it the use of `event`, has ended.
            Services::Async()->StartRoutine(OnGemModelsUpdatedEventToDeleteRoutine(GemModelsOf(event), text));
        });
    ServiceRef<IEventModelInstanceManager>()->RefreshEventModelInstanceManagers();
}

}
