/*
 * Tester controls that pick a gift request, send the team a level and show the state of live
 * events. The picker stores no list: each time it filters what a nearby GetGiftRequestsAction
 * found last, and copies the chosen entry into Request. The level widget compares its level with
 * the team's data whenever ClubUserSet is called, and starts its action if they differ. The event
 * panel switches between idle and loading: FetchEvents subscribes and asks for a refresh, then
 * OnModelsUpdated ends the wait and redraws the label and the list.
 */
#include "Game/Teams/Gifts/GiftTestControls.h"
#include "Game/EventKit/Gem/IGemModel.h"

#include "Game/EventKit/EventValidators.h"
#include "Game/EventKit/Flow/IEventControllers.h"
#include "Game/Player/User.h"

#include "Engine/Assets/FeatureService.h"
#include "Engine/LiveEvents/GemEvents.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using namespace Norvex;

// --- Gift requests ---

void ProcessSearchedGiftRequests::OnCreated() {
    if (refreshButton)
        refreshButton->Clicked.Add(Delegate(this, &ProcessSearchedGiftRequests::CheckGiftRequest));
}

// Searches from the parent, so that an action on a sibling object is found too; without a parent
// it searches from its own object. No action and no search yet both give nullopt. The static value
// is there because the function returns a reference.
const std::optional<ProcessSearchedGiftRequests::Gifts> &ProcessSearchedGiftRequests::LastSearch() const {
    static const std::optional<Gifts> none;
    const Transform *parent = GetTransform()->Parent();
    const auto search = (parent ? parent : GetTransform())->GetComponentInChildren<GetGiftRequestsAction>();
    return search ? search->LastSearch() : none;
}

ProcessSearchedGiftRequests::Gifts ProcessSearchedGiftRequests::Listed() const {
    Gifts listed = LastSearch().value_or(Gifts());
    // Keeps a request only if its state equals filterState exactly. With an empty filterState the
    // result is empty.
    std::erase_if(listed, [this](const ClubsSdk::ClubGiftRequest &gift) {
        return filterState.empty() || gift.Attributes.State != filterState;
    });
    return listed;
}

void ProcessSearchedGiftRequests::CheckGiftRequest() {
    // Before the first search the dropdown keeps its options. A search that found nothing does go
    // on, and empties it.
    if (!LastSearch())
        return;
    std::vector<std::string> ids;
    // The options must have the order of Listed, because OnChangeSearchedGiftRequest uses the
    // dropdown's value as an index into that list: with the ids a, b and c, the value 1 selects b.
    for (const ClubsSdk::ClubGiftRequest &gift : Listed())
        ids.push_back(gift.Id);
    requests->ClearOptions();
    requests->AddOptions(ids);
    // Brings Request and the label in line with the new options without waiting for the tester to
    // choose.
    OnChangeSearchedGiftRequest();
}

void ProcessSearchedGiftRequests::OnChangeSearchedGiftRequest() {
    if (dropdownLabel)
        dropdownLabel->SetText("");
    const Gifts listed = Listed();
    const int chosen = requests->Value();
    // If the value is outside the list, the label stays blank and Request keeps the earlier
    // choice.
    if (chosen < 0 || chosen >= std::ssize(listed))
        return;
    Request = listed[size_t(chosen)];
    if (dropdownLabel)
        dropdownLabel->SetText(Request.Id);
}

// --- The player's level ---

void ClubChangeUnlockedLevelAction::ShowLevel() { input->SetText(ToText(unlockedLevel)); }

// Reads the level from the player's own entry in the team's user data. A player without an entry
// is treated as one with empty data.
static bool KnowsLevel(const ClubUserWrapper &user, int32_t level) {
    const auto self = user.CurrentClub->Users.find(user.UserId);
    const Dictionary told = self == user.CurrentClub->Users.end() ? Dictionary() : self->second.Data;
    return Lenient<int32_t>(told, ClubsServiceWrapper::UnlockedLevelKey) == level;
}

void ClubChangeUnlockedLevelAction::ClubUserSet(const ClubUserWrapper &user) {
    // A typed level survives new team data; otherwise the player's real level is read again on
    // each call.
    if (!manualUnlockedLevel)
        unlockedLevel = ServiceRef<User>()->UnlockedLevel();
    if (input)
        ShowLevel();
    SetStatus(input ? InputText() : "NOT SET");
    // Sends the level if the team doesn't know it yet. The service's answer then calls this function again.
    if (!KnowsLevel(user, unlockedLevel))
        ExecuteAction();
}

void ClubChangeUnlockedLevelAction::SetManualUnlockedLevel() {
    // Text that isn't a number changes nothing, and leaves the widget in the mode it was in.
    const std::optional<int32_t> typed = TryParse<int32_t>(InputText());
    if (!typed)
        return;
    unlockedLevel = *typed;
    manualUnlockedLevel = true;
}

void ClubChangeUnlockedLevelAction::SetUserUnlockedLevel() {
    // In manual mode each call goes one level up, so a typed 40 becomes 41, then 42. This changes
    // only the field; Run sends it.
    unlockedLevel = manualUnlockedLevel ? unlockedLevel + 1 : ServiceRef<User>()->UnlockedLevel();
}

ServiceAction::Request ClubChangeUnlockedLevelAction::Run() {
    SetStatus("Updating...");
    const Action onUpdated(this, [this] {
        // The field is filled first, because the status text is then built from InputText.
        if (input)
            ShowLevel();
        SetStatus("Updated to " + InputText());
    });
    return ClubsServiceWrapper()
        .ChangeUserUnlockedLevel(unlockedLevel)
        ->Then(onUpdated)
        ->Catch({this, [this](const std::exception_ptr &error) { SetStatus("Error : " + MessageOf(error)); }});
}

// --- Live events ---

void GemGetUserEventAction::OnStart() {
    UpdateView();
    debugLabel->SetText("");
}

void GemGetUserEventAction::UpdateView() {
    // The button is off during loading, so a tester can't start a second fetch with it before the
    // first is answered.
    fetchButton->SetInteractable(!loading);
    fetchButtonLabel->SetText(loading ? "loading" : "fetch");
    RebuildList();
    UpdateFeatureLabel();
}

void GemGetUserEventAction::FetchEvents() {
    loading = true;
    debugLabel->SetText("loading");
    UpdateView();
    // Subscribes before asking for the refresh, so that an event dispatched during that call isn't
    // missed.
    Services::Event()->OnNextDispatch<GemModelsUpdatedEvent>(this, &GemGetUserEventAction::OnModelsUpdated);
    if (const ServiceRef<IEventModelInstanceManager> events; events)
        events->RefreshEventModelInstanceManagers();
}

void GemGetUserEventAction::OnModelsUpdated(GemModelsUpdatedEvent &event) {
    loading = false;
    UpdateView();
    // A vector of pairs keeps the states in the order in which they first appear, which is also
    // their order in the summary.
    std::vector<std::pair<GemUserEventState, int>> counts;
    for (IEventModel *model : event.GemModelsUpdated) {
        const auto gem = dynamic_cast<const IGemModel *>(model);
        if (!gem)
            continue;
        const GemUserEventState state = gem->GemUserEvent()->State;
        const auto found = std::ranges::find(counts, state, &decltype(counts)::value_type::first);
        if (found == counts.end())
            counts.emplace_back(state, 1);
        else
            ++found->second;
    }
    // The headline counts every model in the event, the lines below only those that are an
    // IGemModel. Five models with three of that kind give "Received 5 events" and state counts
    // that add up to 3.
    std::string summary = Format("Received {0} events:\n", event.GemModelsUpdated.size());
    for (const auto &[state, count] : counts)
        summary += Format("{0}: {1}\n", NameOf(state), count);
    debugLabel->SetText(summary);
}

void GemGetUserEventAction::RebuildList() {
    // Goes from the last child to the first, so that the remaining indexes stay valid even if a
    // child disappears at once.
    for (int i = userEventsContainer->ChildCount(); i-- > 0;)
        Destroy(userEventsContainer->Child(i)->Host());
    std::vector<IGemModel *> models = FindModels<IGemModel, IGemModelManager>();
    // Decided before the filter below, so the container is also shown when all models are then
    // filtered out.
    userEventsContainer->Host()->SetActive(!models.empty());
    // Drops events without an end and those that ended a day or more ago by the server's time: 23
    // hours ago stays, 24 hours ago goes. For an end in the future the difference is negative, so
    // the event stays.
    std::erase_if(models, [](const IGemModel *model) {
        const std::optional<DateTime> &end = model->GemUserEvent()->EndsAt;
        return !end || ServersTime::Now() - *end >= TimeSpan::FromDays(1);
    });
    // Latest end first; equal ends keep their order. EndsAt can be dereferenced here only because
    // the filter has removed the models without one.
    std::ranges::stable_sort(models, std::greater(),
                             [](const IGemModel *model) { return *model->GemUserEvent()->EndsAt; });
    // The template comes with the debug menu, so it may be missing.
    if (!debugItemTemplate)
        return;
    for (IGemModel *model : models) {
        const auto item =
            Instantiate(debugItemTemplate, userEventsContainer.Get())->GetComponent<IGemUserEventDebugItem>();
        item->Bind(model);
        item->UpdateUI(model);
    }
}

void GemGetUserEventAction::UpdateFeatureLabel() {
    const ServiceRef<FeatureService> features;
    // A missing service is shown as NotReady too.
    const bool isReady = features && features->IsBundleOnlyFeatureReady("CollectionV2", true);
    featureReadyLabel->SetText(isReady ? "CollectionV2:Ready" : "CollectionV2:NotReady");
}

void ProcessSearchedGiftRequests::Describe(TypeDescription<ProcessSearchedGiftRequests> type) {
    using Self = ProcessSearchedGiftRequests;
    type.Base<PopupWidget>()
        .Fields<&Self::requests, &Self::dropdownLabel, &Self::refreshButton, &Self::filterState>()
        .Methods<&Self::CheckGiftRequest, &Self::OnChangeSearchedGiftRequest>();
}
void ClubChangeUnlockedLevelAction::Describe(TypeDescription<ClubChangeUnlockedLevelAction> type) {
    type.Base<GetClubAction>()
        .Methods<&ClubChangeUnlockedLevelAction::SetManualUnlockedLevel,
                 &ClubChangeUnlockedLevelAction::SetUserUnlockedLevel>();
}
void GemGetUserEventAction::Describe(TypeDescription<GemGetUserEventAction> type) {
    using Self = GemGetUserEventAction;
    type.Base<Component>()
        .Fields<&Self::fetchButton, &Self::featureReadyLabel, &Self::fetchButtonLabel, &Self::debugLabel,
                &Self::userEventsContainer, &Self::debugItemTemplate>()
        .Methods<&Self::FetchEvents>();
}
DESCRIBED_TYPE(ProcessSearchedGiftRequests, "Tarrowby.ProcessSearchedGiftRequests")
DESCRIBED_TYPE(ClubChangeUnlockedLevelAction, "Tarrowby.ClubChangeUnlockedLevelAction")
DESCRIBED_TYPE(GemGetUserEventAction, "Tarrowby.GemGetUserEventAction")

}
