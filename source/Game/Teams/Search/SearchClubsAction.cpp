/*
 * Searches for clubs and hands the found list to listeners. Submitting the name field runs the
 * action, and both Run methods build a filter and pass it to Search, which asks for the first page
 * of results and shows progress in the status. OnFound keeps the result in lastSearch, from which
 * ExecuteSuccessCompleteActions raises SearchCompleteCB, so OnFound has to run first.
 */
#include "Game/Teams/Search/SearchClubsAction.h"

#include "Game/Configuration/ClubsConfig.h"
#include "Game/Teams/ClubsBindable.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

using namespace ClubsSdk;

void SearchClubsAction::OnCreated() {
    ClubsActionUIWidget::OnCreated();
    if (nameText)
        nameText->Submitted.Add(Delegate(this, &SearchClubsAction::OnTextFieldSubmit));
}

ServiceAction::Request SearchClubsAction::Run() {
    return Search(SearchArgsBuilder().Name(nameText ? nameText->Text() : ""), true, "Search Failed");
}

ServiceAction::Request RecommendClubsAction::Run() {
    // One below the capacity, so that the range stops short of a full club: a capacity of 30 gives
    // 0 to 29. A capacity of 1 or less leaves no useful range, and 49 is used instead.
    const int32_t most = Config().maxClubCapacity - 1;
    return Search(SearchArgsBuilder().Name("*").NumUsers(RangeFilterBuilder().From(0).To(most > 0 ? most : 49).Build()),
                  false, "Recommended Club Search Failed");
}

ServiceAction::Request SearchClubsAction::Search(SearchArgsBuilder search, bool logsReport,
                                                 std::string_view failedStatus) {
    SetStatus("Searching...");
    if (SearchByLanguage)
        search.Language(ClubsBindable::GetDeviceLanguage());
    const ClubsConfig &config = Config();
    const Delegate<void(const ClubSearchResult &)> onFound(
        this, [this, logsReport](const ClubSearchResult &result) { OnFound(result, logsReport); });
    // The Catch handler holds failedStatus as a view until the request ends, so callers must pass
    // text that lives that long. Both pass literals.
    return ClubsServiceWrapper()
        .Search(search.Build(), SortArgsBuilder().NumUsers(config.searchSortNumUsersDescendingOrder).Build(),
                PaginationArgsBuilder().Limit(config.maxClubSearchResultLimit).Offset(0).Build())
        ->Then(onFound)
        ->Catch({this, [this, failedStatus](const std::exception_ptr &) { SetStatus(std::string(failedStatus)); }});
}

void SearchClubsAction::OnFound(const ClubSearchResult &result, bool logsReport) {
    lastSearch = result;
    SetStatus(Format("Search Successful, found: {0} Club(s)", result.Clubs.size()));
    // The recommended search isn't logged, so without a label there is no use for the report and
    // it isn't built.
    if (!logsReport && !results)
        return;
    std::string report = Format("Clubs: {0}\n", result.Clubs.size());
    for (const auto &[id, club] : result.Clubs)
        report += Format("\t{0}\n\t\tid: {1}\n\t\tsize: {2}\n\t\tvis: {3}\n\t\tjoin: {4}\n\t----------\n", club.Name,
                         id, club.NumUsers, NameOf(club.Visibility), NameOf(club.JoinPermission));
    if (logsReport)
        Console::Log(report);
    if (results)
        results->SetText(report);
}

void SearchClubsAction::ExecuteSuccessCompleteActions() {
    // Listeners get an empty list as long as no result has been stored.
    SearchCompleteCB.Raise(lastSearch ? lastSearch->Clubs : std::vector<ClubInfo>());
}

void SearchClubsAction::Describe(TypeDescription<SearchClubsAction> type) {
    type.Base<ClubsActionUIWidget>()
        .Fields<&SearchClubsAction::nameText, &SearchClubsAction::results>()
        .Methods<&SearchClubsAction::OnTextFieldSubmit>();
}
void RecommendClubsAction::Describe(TypeDescription<RecommendClubsAction> type) { type.Base<SearchClubsAction>(); }
DESCRIBED_TYPE(SearchClubsAction, "Tarrowby.SearchClubsAction")
DESCRIBED_TYPE(RecommendClubsAction, "Tarrowby.RecommendClubsAction")

}
