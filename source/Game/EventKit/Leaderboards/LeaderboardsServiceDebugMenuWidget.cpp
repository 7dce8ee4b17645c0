/*
 * Lets a tester pick an active event of the leaderboards service and change its players by hand.
 * The controls of the page share one LeaderboardsServiceTool: the slider sets the chosen event,
 * the input fields and status labels are kept in it as rows, and the buttons call its actions.
 * Each action first asks CanAsk, then checks its own input, sends a request through
 * LeaderboardsServiceWrapper, and has Await write the outcome to that action's status label. The
 * list of events is made once, when the page is built, so events that start later aren't in it.
 */
#include "Game/EventKit/Leaderboards/FakeLeaderboardsServiceDataAsset.h"
#include "Game/EventKit/Leaderboards/ILeaderboardsServiceEvent.h"
#include "Game/EventKit/Leaderboards/LeaderboardsServiceUtil.h"
#include "Game/EventKit/Leaderboards/LeaderboardsServiceWrapper.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Hostside/Canvas/TextField.h"

namespace Tarrowby {

using Norvex::IEventModel;
using Norvex::IEventModelManager;
using Norvex::ServiceRef;

// The state of the tool while it is open: the chosen event, and what the tester has typed. All actions need an
// administrator of the leaderboards service.
struct LeaderboardsServiceTool {
    // The ids of the events that can be chosen.
    std::vector<std::string> cachedLeaderboardsServiceEvents;
    // The slider's value: the index of the chosen event.
    int32_t index = 0;
    // The id of the chosen event's model, empty while no usable event is chosen. The model is
    // looked up by this id for each use instead of being kept as a pointer, since it may be gone
    // by the time a button is pressed.
    std::string currentEventModel;
    // A copy made when the event is chosen. Its ids go into the requests, and it doesn't follow
    // later changes of the model.
    Kelvane::LeaderboardsSdk::LeaderboardEvent currentLeaderboardEvent;
    std::string sliderLabel = "CustomRewardRecords Slider", eventDetails, modelDetails;

    DebugRow bearerToken;
    DebugRow addFakePlayersStatusLabel;
    DebugRow fakePlayerId, newScore, modifyFakePlayerScoreStatusLabel;
    DebugRow playerIdToDelete, deletePlayerStatusLabel;

    // Gives null without a model manager and for an empty id, so it can be called with
    // currentEventModel even while nothing is chosen.
    static IEventModel *Find(const std::string &id) {
        const ServiceRef<IEventModelManager> models;
        return models && !id.empty() ? models->GetEventById(id) : nullptr;
    }

    void FindEvents();
    // Shows the details of the event with this index. For an index that can't be chosen, the texts stay as they are.
    void UpdateLeaderboardEventDetails(int32_t newIndex);

    bool CanAsk(const DebugRow &status, const std::string &failure) const;
    void AddFakePlayers(bool sameScore) const;
    void ModifyFakePlayerScore() const;
    void DeletePlayer() const;
};

// Appends to the list without clearing it, so it should run once per tool. The cast picks out the
// models that implement the interface, whatever their class. Choosing index 0 at the end fills in
// the details for the first display; with an empty list, no event is chosen.
void LeaderboardsServiceTool::FindEvents() {
    if (const ServiceRef<IEventModelManager> models; models)
        for (const IEventModel *model : models->GetEventsByType<IEventModel>())
            if (dynamic_cast<const ILeaderboardsServiceEvent *>(model) && model->IsActive())
                cachedLeaderboardsServiceEvents.push_back(model->Id());
    UpdateLeaderboardEventDetails(0);
}

void LeaderboardsServiceTool::UpdateLeaderboardEventDetails(int32_t newIndex) {
    index = newIndex;
    // The old choice is dropped before any check. If the new one turns out to be unusable, the
    // actions refuse to run instead of changing the event that was chosen before.
    currentEventModel.clear();
    currentLeaderboardEvent = {};
    if (newIndex < 0 || newIndex >= std::ssize(cachedLeaderboardsServiceEvents))
        return;
    const std::string &id = cachedLeaderboardsServiceEvents[size_t(newIndex)];
    const IEventModel *const model = Find(id);
    const auto *onService = dynamic_cast<const ILeaderboardsServiceEvent *>(model);
    if (!onService || !LeaderboardsServiceUtil::IsValid(onService->LeaderboardEvent()))
        return;
    currentEventModel = id;
    currentLeaderboardEvent = onService->LeaderboardEvent();
    // Both numbers count from 0, like the slider: the second of three events is shown as 1/2.
    sliderLabel = Format("LeaderboardEvent {0}/{1}", newIndex, cachedLeaderboardsServiceEvents.size() - 1);
    // The service's dates are in milliseconds, and the division drops the fraction of a second:
    // 1999 becomes 1.
    const auto timeOf = [](int64_t milliseconds) {
        return ToText(Norvex::DateTimeUtil::GetDateTimeOf(milliseconds / 1000).ToLocal());
    };
    eventDetails = Format("Id: {0}\nEventId: {1}\nStartDate: {2}\nEndDate: {3}\nState: {4}\n",
                          currentLeaderboardEvent.Id, currentLeaderboardEvent.EventId,
                          timeOf(currentLeaderboardEvent.StartDate), timeOf(currentLeaderboardEvent.EndDate),
                          NameOf(Kelvane::LeaderboardsSdk::LeaderboardState(currentLeaderboardEvent.State)));
    modelDetails = Format("Model Id: {0}\nModel Name: {1}\n", id, Type::OfObject(*model).Name());
}

bool LeaderboardsServiceTool::CanAsk(const DebugRow &status, const std::string &failure) const {
    // The model is looked up again, as it may have gone since it was chosen. If both the token and
    // the event are missing, just the token is reported.
    const bool hasEvent = Find(currentEventModel) && LeaderboardsServiceUtil::IsValid(currentLeaderboardEvent);
    if (bearerToken.Text().empty())
        status.Show(failure + "! No Tavro Bearer Token provided!");
    else if (!hasEvent)
        status.Show(failure + "! No EventModel or LeaderboardEvent found!");
    return hasEvent && !bearerToken.Text().empty();
}

static void Await(const LeaderboardsServiceWrapper::Done &request, const DebugRow &status, const std::string &success,
                  const std::string &failure) {
    // The callbacks hold copies of the row and the texts, because they can run after this function
    // has returned.
    request->Then([=] { status.Show(success); });
    request->Catch(
        [=](const std::exception_ptr &error) { status.Show(failure + " Due to exception: " + MessageOf(error)); });
}

void LeaderboardsServiceTool::AddFakePlayers(bool sameScore) const {
    const std::string failure = "Failed to add fake players";
    if (!CanAsk(addFakePlayersStatusLabel, failure))
        return;
    // CanAsk has just found this model, so the result of Find isn't null here.
    IEventModel &model = *Find(currentEventModel);
    const auto *players = model.GetComponent<FakeLeaderboardsServiceDataAsset>();
    if (!players)
        return addFakePlayersStatusLabel.Show(
            Format("{0}! No FakeLeaderboardsServiceDataAsset found! on EventModel: {1}", failure,
                   Type::OfObject(model).Name()));
    Await(LeaderboardsServiceWrapper().AddFakePlayersToLeaderboardEvent(bearerToken.Text(), currentLeaderboardEvent.Id,
                                                                        currentLeaderboardEvent.EventId,
                                                                        players->GetAddFakePlayersBody(sameScore)),
          addFakePlayersStatusLabel, "Added fake players successfully!", failure + "!");
}

void LeaderboardsServiceTool::ModifyFakePlayerScore() const {
    const std::string failure = "Failed to modify fake player score", player = fakePlayerId.Text();
    if (!CanAsk(modifyFakePlayerScoreStatusLabel, "Failed to add fake players"))
        return;
    const int32_t score = newScore.Number();
    // The number field starts at 0, so a score that was left untouched is refused along with
    // negative ones.
    if (player.empty() || score <= 0)
        return modifyFakePlayerScoreStatusLabel.Show(failure + "! No FakePlayerId or New Score provided!");
    Await(LeaderboardsServiceWrapper().ModifyFakePlayerScoreInLeaderboardEvent(
              bearerToken.Text(), currentLeaderboardEvent.Id, currentLeaderboardEvent.EventId, player, score),
          modifyFakePlayerScoreStatusLabel,
          Format("Modified fake player {0} score to {1} successfully!", player, score), failure + ".");
}

void LeaderboardsServiceTool::DeletePlayer() const {
    const std::string failure = "Failed to delete player", player = playerIdToDelete.Text();
    if (!CanAsk(deletePlayerStatusLabel, failure))
        return;
    if (player.empty())
        return deletePlayerStatusLabel.Show(failure + "! No PlayerId provided!");
    // Unlike AddFakePlayers, this needs no component on the model: the event's two ids and the
    // typed player id make up the request.
    Await(LeaderboardsServiceWrapper().DeletePlayerFromLeaderboardEvent(bearerToken.Text(), currentLeaderboardEvent.Id,
                                                                        currentLeaderboardEvent.EventId, player),
          deletePlayerStatusLabel, "Deleted player " + player + " successfully!", failure + "!");
}

// Makes up players in the leaderboard of an event, changes their scores, and removes players.
MENU_TOOL(LeaderboardsServiceDebugMenuWidget, "LeaderboardsService") {
    // The callbacks below hold this pointer, so the tool lives as long as a control of the page
    // still needs it.
    const auto tool = std::make_shared<LeaderboardsServiceTool>();
    // Must come before the slider is made, whose range depends on the number of events found.
    tool->FindEvents();
    // With three events this is 2. With none it is -1, which the slider's range raises to 0.
    const int32_t last = int32_t(tool->cachedLeaderboardsServiceEvents.size()) - 1;
    page.Text("Debug Label start");
    tool->bearerToken = page.Field("Tavro Bearer Token");
    // Hides the token while it is typed. The row may have no object, and then there is nothing to
    // set.
    if (SceneObject *field = tool->bearerToken.Object())
        field->GetComponent<TextField>()->SetContentType(TextFieldContent::Password);

    const auto event = page.AddChildBox("Leaderboard Event Index Slider:");
    // The caption and the two texts below are given as functions, so that they can show the new
    // event after the slider has moved.
    event.Slider(
        "CustomRewardRecords Slider", [tool] { return tool->index; },
        [tool](int32_t index) { tool->UpdateLeaderboardEventDetails(index); },
        {.from = 0, .to = double(std::max(0, last)), .then = AfterEdit::Refresh, .caption = [tool] {
             return tool->sliderLabel;
         }});
    event.Text([tool] { return tool->eventDetails; });
    event.Text([tool] { return tool->modelDetails; });

    const auto adding = page.AddChildBox("Add Fake Players:");
    adding.Button("Add Fake Players", [tool] { tool->AddFakePlayers(false); });
    adding.Button("Add Fake Players (Same Score)", [tool] { tool->AddFakePlayers(true); });
    // The row is stored after the buttons that write to it were made. This works because they
    // reach it through the tool when pressed, not when made.
    tool->addFakePlayersStatusLabel = adding.Text("Add Fake Players Status");

    const auto scoring = page.AddChildBox("Modify Fake Player Score:");
    tool->fakePlayerId = scoring.Field("Insert FakePlayerId");
    tool->newScore = scoring.Number("Insert New Score", 0);
    scoring.Button("Modify Fake Player Score", [tool] { tool->ModifyFakePlayerScore(); });
    tool->modifyFakePlayerScoreStatusLabel = scoring.Text("Modify Fake Player Score Status");

    const auto deleting = page.AddChildBox("Delete Player LeaderboardEvent");
    tool->playerIdToDelete = deleting.Field("Insert PlayerId to delete");
    deleting.Button("Delete Player LeaderboardEvent", [tool] { tool->DeletePlayer(); });
    tool->deletePlayerStatusLabel = deleting.Text("Delete Player LeaderboardEvent Status");
}

}
