/*
 * Runs team searches and turns their results into rows. A button, the enter key or a returning
 * connection leads to BeginRequest, which shows the loading icon and listens to a single search
 * widget before the hub executes it. The answer reaches SearchShowCb or SearchShowFailedCb, which
 * both stop listening and hide the icon. The visible icon also marks a request as running, so a
 * new one can't begin until it is hidden. CleanUp removes the rows and stops the routine that
 * makes them, both before new results and on Unbind.
 */
#include "Game/Teams/Search/ClubSearchBindable.h"

#include "Game/Configuration/ClubsConfig.h"
#include "Game/Events/NetworkEvents.h"
#include "Game/Player/Records/Teams.h"
#include "Game/Teams/ClubsBindable.h"
#include "Game/Teams/ClubsNameUtil.h"
#include "Game/Teams/Info/ClubInfoBindable.h"
#include "Game/Teams/RowsInTurn.h"
#include "Game/Teams/Search/SearchClubsAction.h"
#include "Game/Teams/TeamIcons.h"
#include "Game/UI/Controls/ToggleableButton.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using ClubsSdk::ClubInfo;

// Relies on a ClubsBindable on the same object as this panel.
ClubsBindable &ClubSearchBindable::Hub() const { return *GetComponent<ClubsBindable>(); }

void ClubSearchBindable::OnCreated() {
    AbstractBindableComponent::OnCreated();
    if (searchButton)
        searchButton->Clicked.Add(Delegate(this, &ClubSearchBindable::OnSearchButtonPressed));
    if (recommendSearchButton)
        recommendSearchButton->Clicked.Add(Delegate(this, &ClubSearchBindable::OnRecommendSearchButtonPressed));
    // On the enter key the widget searches by itself, but the results have to be shown here.
    if (searchField)
        searchField->Submitted.Add({this, [this](const std::string &) { OnSearchButtonPressed(); }});
    if (searchField && clearButton)
        searchField->ValueChanged.Add(
            {this, [this](const std::string &text) { clearButton->SetActive(!text.empty()); }});
    Norvex::Services::Event()->AddEventHandler<NetworkOnline>(this, &ClubSearchBindable::RetryFailed);
}

void ClubSearchBindable::Bind() {
    if (searchByDeviceLanguageCheckmark)
        searchByDeviceLanguageCheckmark->SetToggleState(Hub().TeamsState()->SearchByDeviceLanguage(), false);
    TakeLanguageChoice();
}

void ClubSearchBindable::Unbind() {
    // Stops the making of rows and hides the icon, so that the panel can start a new request when
    // it is bound again.
    CleanUp();
    UnregisterActionSearchComplete();
}

// --- Search requests ---

SearchClubsAction *ClubSearchBindable::FindAction(std::string_view searchType) const {
    const std::vector<SearchClubsAction *> actions = GetComponents<SearchClubsAction>();
    const auto found = std::ranges::find(actions, searchType, &SearchClubsAction::SearchType);
    // Gives null if no widget has this search type, and BeginRequest then refuses the request.
    return found == actions.end() ? nullptr : *found;
}

bool ClubSearchBindable::BeginRequest(SearchClubsAction *action, size_t loadingPlace) {
    // An icon that is inactive, or whose parent is, doesn't block a request. Without an icon there
    // is no such check.
    if (!action || (loadingIcon && loadingIcon->Host()->IsActiveInHierarchy()))
        return false;
    // Place 0 belongs to recommendations and place 1 to searches by name. A place that isn't
    // assigned gives a null parent.
    ShowLoadingIcon(true, loadingPlace < loadingIconParent.size() ? loadingIconParent[loadingPlace].Get() : nullptr);
    RegisterActionSearchComplete();
    // Ignores the results of earlier requests, which would replace the new ones.
    for (SearchClubsAction *other : GetComponents<SearchClubsAction>())
        if (other != action)
            StopListeningTo(*other);
    return true;
}

void ClubSearchBindable::OnSearchButtonPressed() {
    SearchClubsAction *action = FindAction(SearchClubsAction::SEARCH_DEFAULT);
    if (BeginRequest(action, 1))
        Hub().ExecuteSearchClubAction(action);
}

void ClubSearchBindable::OnRecommendSearchButtonPressed() {
    SearchClubsAction *action = FindAction(RecommendClubsAction::SEARCH_RECOMMEND);
    if (BeginRequest(action, 0))
        Hub().ExecuteRecommendClubAction(dynamic_cast<RecommendClubsAction *>(action));
}

void ClubSearchBindable::OnToggleSearchByDeviceLanguage() {
    // The choice has to be stored first, because TakeLanguageChoice reads it from the team state
    // and not from the checkbox.
    Hub().TeamsState()->SetSearchByDeviceLanguage(searchByDeviceLanguageCheckmark->IsToggled());
    TakeLanguageChoice();
}

// Tells all search widgets whether to find only teams in the device's language. They must know it beforehand, since the
// enter key starts them directly.
void ClubSearchBindable::TakeLanguageChoice() {
    // Without a checkbox the player couldn't undo the choice, so a stored one is ignored.
    const bool isChosen = searchByDeviceLanguageCheckmark && Hub().TeamsState()->SearchByDeviceLanguage();
    for (SearchClubsAction *action : GetComponents<SearchClubsAction>())
        action->SearchByLanguage = isChosen;
}

void ClubSearchBindable::ClearSearchText() {
    if (searchField)
        searchField->SetText("");
}

void ClubSearchBindable::RegisterActionSearchComplete() {
    // Removes the handlers before adding them, so that repeated calls don't deliver one result
    // several times.
    UnregisterActionSearchComplete();
    TakeLanguageChoice();
    for (SearchClubsAction *action : GetComponents<SearchClubsAction>()) {
        action->SearchCompleteCB.Add(Delegate(this, &ClubSearchBindable::SearchShowCb));
        action->ActionFailCB.Add(Delegate(this, &ClubSearchBindable::SearchShowFailedCb));
    }
}

void ClubSearchBindable::UnregisterActionSearchComplete() {
    for (SearchClubsAction *action : GetComponents<SearchClubsAction>())
        StopListeningTo(*action);
}

void ClubSearchBindable::StopListeningTo(SearchClubsAction &action) {
    action.SearchCompleteCB.Remove(Delegate(this, &ClubSearchBindable::SearchShowCb));
    action.ActionFailCB.Remove(Delegate(this, &ClubSearchBindable::SearchShowFailedCb));
}

void ClubSearchBindable::ShowLoadingIcon(bool show, Transform *parent) {
    Hub().ShowLoadingIcon(loadingIcon.Get(), show, parent);
}

// --- Results ---

void ClubSearchBindable::SearchShowCb(const std::vector<ClubInfo> &clubs) {
    UnregisterActionSearchComplete();
    // CleanUp has to come before Setup, since it would otherwise stop the new routine and destroy
    // its rows.
    CleanUp();
    Setup(clubs);
    if (nothingFound)
        nothingFound->SetActive(clubs.empty());
    ShowHint(true);
    Hub().RefreshScrollContainer();
}

void ClubSearchBindable::SearchShowFailedCb(const std::exception_ptr &) {
    UnregisterActionSearchComplete();
    ShowLoadingIcon(false);
    // The teams that were found before stay.
    if (!clubItems.empty())
        return;
    if (nothingFound)
        nothingFound->SetActive(false);
    ShowHint(false);
}

// The offline hint is more than a display: RetryFailed and SearchAgain read its visibility to tell
// whether a retry is wanted.
void ClubSearchBindable::ShowHint(bool isReached) const {
    if (joinHint)
        joinHint->SetActive(isReached);
    if (offlineHint)
        offlineHint->SetActive(!isReached);
}

void ClubSearchBindable::RetryFailed() {
    // A connection that comes and goes may raise the event repeatedly, but a new retry starts only
    // when the last one is over.
    if (offlineHint && offlineHint->IsActiveInHierarchy() && retrying.IsOver())
        retrying = StartRoutine(SearchAgain());
}

// Waits, since the player may have to be signed in first.
Routine ClubSearchBindable::SearchAgain() {
    co_await WaitForSeconds(2);
    // The player may have searched successfully or left the panel during the wait, and then no
    // retry is needed.
    if (!offlineHint->IsActiveInHierarchy())
        co_return;
    if (searchField && !searchField->Text().empty())
        OnSearchButtonPressed();
    else
        OnRecommendSearchButtonPressed();
}

// The lambda holds its own copy of the results, because rows are still made in later frames when
// the caller's list may be gone. With 10 results, rows 0 to 5 come without a pause, and the
// routine waits a frame before row 6 and before row 8. Results beyond MAX_SEARCH_ITEMS are
// dropped.
void ClubSearchBindable::Setup(const std::vector<ClubInfo> &clubs) {
    makingRows = StartRoutine(
        RowsInTurn::Make(std::min(clubs.size(), MAX_SEARCH_ITEMS), [this, clubs](size_t i) { Setup(clubs[i]); }));
}

void ClubSearchBindable::Setup(const ClubInfo &club) {
    SceneObject *row = Instantiate(itemTemplate.Get(), scrollContainer.Get());
    row->SetActive(true);
    // Recorded here so that CleanUp can destroy the row, even if the routine is stopped halfway
    // through the list.
    clubItems.emplace_back(row->GetComponent<ClubItem>());
    clubItems.back()->Initialize(club);
}

void ClubSearchBindable::CleanUp() {
    // Stops the routine first, as it would otherwise go on adding old results to the emptied list.
    makingRows.Stop();
    for (const Ref<ClubItem> &item : std::exchange(clubItems, {}))
        if (item)
            Destroy(item->Host());
    ShowLoadingIcon(false);
}

// --- Result rows ---

void ClubItem::Initialize(const ClubInfo &club) {
    // Kept for the click, which hands the whole record to the info panel.
    itemData = club;
    ClubsNameUtil::SetClubName(nameText.Get(), club);
    if (numUsers) {
        const int32_t own = club.InfoAttributes.MaxCapacity;
        // A team without a capacity of at least 1 uses the configured maximum: 12 members, a
        // capacity of 0 and a maximum of 50 read "12/50".
        const int32_t capacity = own >= 1 ? own : Norvex::Services::Config()->Get<ClubsConfig>()->maxClubCapacity;
        numUsers->SetText(Format("{0}/{1}", club.InfoAttributes.NumUsers, capacity));
    }
    LoadIcon(club.InfoAttributes.Image);
    if (viewClubButton)
        viewClubButton->Clicked.Add(Delegate(this, &ClubItem::OnButtonClicked));
}

void ClubItem::LoadIcon(const std::string &key) { TeamIcons::Show(icon, key); }

// The row has to sit below a ClubsBindable, whose info panel receives the team. The animator
// trigger and the click tracking are left to the completion callback, so they don't happen unless
// the panel calls it.
void ClubItem::OnButtonClicked() {
    auto *hub = GetComponentInParent<ClubsBindable>();
    const Action onCompleted(this, [this, hub = Ref(hub)] {
        hub->SetAnimatorTrigger(InfoShowTrigger);
        ClubsBindable::OnAdHocButtonClickedForTracking(*viewClubButton);
    });
    hub->GetComponent<ClubInfoBindable>()->Setup(itemData, onCompleted, {}, false);
}

void ClubItem::SetIgnoreLayout(bool ignore) {
    // A row without a LayoutElement is left as it is.
    if (auto *element = GetComponent<LayoutElement>())
        element->SetIgnoresLayout(ignore);
}

void ClubSearchBindable::Describe(TypeDescription<ClubSearchBindable> type) {
    using Self = ClubSearchBindable;
    type.Base<AbstractBindableComponent>()
        .Fields<&Self::itemTemplate, &Self::scrollContainer, &Self::searchField, &Self::clearButton,
                &Self::searchButton, &Self::recommendSearchButton, &Self::loadingIcon, &Self::loadingIconParent,
                &Self::searchByDeviceLanguageCheckmark, &Self::nothingFound, &Self::joinHint, &Self::offlineHint>()
        .Methods<&Self::OnSearchButtonPressed, &Self::OnRecommendSearchButtonPressed,
                 &Self::OnToggleSearchByDeviceLanguage, &Self::ClearSearchText>();
}
void ClubItem::Describe(TypeDescription<ClubItem> type) {
    type.Base<Component>()
        .Fields<&ClubItem::nameText, &ClubItem::numUsers, &ClubItem::icon, &ClubItem::viewClubButton,
                &ClubItem::InfoShowTrigger>()
        .Methods<&ClubItem::OnButtonClicked>();
}
DESCRIBED_TYPE(ClubSearchBindable, "Tarrowby.ClubSearchBindable")
DESCRIBED_TYPE(ClubItem, "Tarrowby.ClubItem")

}
