#pragma once

#include "Game/Teams/Widgets/ClubsWidgets.h"

#include "Hostside/Canvas/TextField.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Looks for teams by the name in its field. A success raises only SearchCompleteCB.
class SearchClubsAction : public ClubsActionUIWidget {
public:
    static constexpr std::string_view SEARCH_DEFAULT = "SearchClubsAction";

    Signal<SearchClubsAction, const std::vector<ClubsSdk::ClubInfo> &> SearchCompleteCB;
    // Whether to find only teams in the language of the device.
    bool SearchByLanguage = false;

    virtual std::string_view SearchType() const { return SEARCH_DEFAULT; }
    void OnTextFieldSubmit(const std::string &) { ExecuteAction(); }
    void ClubUserSet(const ClubUserWrapper &) override {}

    static void Describe(TypeDescription<SearchClubsAction> type);

protected:
    void OnCreated() override;
    void ExecuteSuccessCompleteActions() override;
    Request Run() override;
    Request Search(ClubsSdk::SearchArgsBuilder search, bool logsReport, std::string_view failedStatus);

private:
    void OnFound(const ClubsSdk::ClubSearchResult &result, bool logsReport);

    Ref<TextField> nameText;
    Ref<Label> results;

    std::optional<ClubsSdk::ClubSearchResult> lastSearch;
};

// Finds teams that still have room.
class RecommendClubsAction final : public SearchClubsAction {
public:
    static constexpr std::string_view SEARCH_RECOMMEND = "RecommendClubsAction";

    std::string_view SearchType() const override { return SEARCH_RECOMMEND; }

    static void Describe(TypeDescription<RecommendClubsAction> type);

protected:
    Request Run() override;
};

}
