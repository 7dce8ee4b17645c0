#pragma once

#include "Game/Teams/Widgets/ClubsWidgets.h"

#include "ProfanityFilterSdk/IProfanityFilterService.h"

namespace Tarrowby {

// Has a text checked before others may see it. The last answer is remembered, but not a failure.
//
// For testers it can go through a list of words instead, and logs the result for each.
class ProfanityCheckAction : public ClubsActionUIWidget {
public:
    using Result = Kelvane::ProfanityFilterSdk::ValidationResult;
    using Check = Kelvane::CommonSdk::FuturePtr<Result>;
    enum class Mode : int32_t { normal, blacklist };

    // The text to check next. An empty one is always valid, but calls no callback.
    std::string input;
    // Whether there has been an answer or a failure since the last reset.
    bool resultReady = false;

    void CheckProfanityFilter(const std::string &text);
    const Result &ValidationResult() const { return validationResult; }
    bool IsValid() const { return validationResult.Result == Kelvane::ProfanityFilterSdk::ValidationResultType::Valid; }
    void ResetResultReady();
    // Takes the text as valid without asking.
    void ForceResultReady();

    void ClubUserSet(const ClubUserWrapper &) override {}
    void OnStartButtonClicked() override;
    virtual Check CheckInput(const std::string &text) = 0;

    static void Describe(TypeDescription<ProfanityCheckAction> type);

protected:
    void OnDestroyed() override;
    Request Run() override;
    void HandleActionSuccess() override;
    void ExecuteSuccessCompleteActions() override;

private:
    void OnChecked(const std::string &text, const Result &result);
    void OnCheckFailed(const std::exception_ptr &error);

    void StartProfanityCheck();
    void CheckWord();
    void ProfanityTestCompleted() { Report(IsValid() ? "ALLOWED" : "REJECTED"); }
    void ProfanityTestFailed(const std::exception_ptr &) { Report("EXCEPTION"); }
    void Report(std::string_view verdict);
    void NextProfanityCheck();

    Mode mode = Mode::normal;
    // The words to check in the mode `blacklist`. Values that aren't texts count as empty words.
    List blacklistWords;
    int32_t itemsPerPage = 650;

    Result validationResult;
    // The text that validationResult is for.
    std::optional<std::string> cacheInput;
    std::exception_ptr exception;
    std::string errMsg;

    size_t blackListIndex = 0;
    int32_t blackListPageIndex = 0;
    size_t blackListPage = 0;
    List words_blacklist;
    std::vector<std::string> blacklistOutputPage;
};

class ProfanityTeamNameCheckAction final : public ProfanityCheckAction {
public:
    Check CheckInput(const std::string &text) override;
    static void Describe(TypeDescription<ProfanityTeamNameCheckAction> type);
};

class ProfanityDescCheckAction final : public ProfanityCheckAction {
public:
    Check CheckInput(const std::string &text) override;
    static void Describe(TypeDescription<ProfanityDescCheckAction> type);
};

class ProfanityMottoCheckAction final : public ProfanityCheckAction {
public:
    Check CheckInput(const std::string &text) override;
    static void Describe(TypeDescription<ProfanityMottoCheckAction> type);
};

}
