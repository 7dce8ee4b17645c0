/*
 * Has a text checked by the profanity filter and keeps the answer. CheckProfanityFilter stores the
 * text in input and starts the action; Run answers from the cache or asks the subclass's
 * CheckInput, and OnChecked or OnCheckFailed records what came back. Since input may change while
 * a request is under way, cacheInput notes which text validationResult belongs to, and comparing
 * the two tells a current answer from a late one. In the blacklist mode the report on one word
 * starts the check of the next, until the pages are logged.
 */
#include "Game/Teams/Settings/ProfanityCheckAction.h"

#include "Game/Accounts/ProfanityFilterServiceWrapper.h"

#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

// --- Checking one text ---

void ProfanityCheckAction::CheckProfanityFilter(const std::string &text) {
    input = text;
    ExecuteAction();
}

// The cache is kept, so asking about the same text again is answered without a new request.
void ProfanityCheckAction::ResetResultReady() {
    errMsg.clear();
    resultReady = false;
}

void ProfanityCheckAction::ForceResultReady() {
    validationResult = {};
    cacheInput.reset();
    resultReady = true;
}

ServiceAction::Request ProfanityCheckAction::Run() {
    if (input.empty()) {
        // HandleActionSuccess isn't called on this path, so no callback runs; CheckWord counts on
        // that and goes on by itself.
        ForceResultReady();
        return nullptr;
    }
    if (input == cacheInput) {
        resultReady = true;
        // There is no request whose end could report the success, so it is reported by hand.
        HandleActionSuccess();
        return nullptr;
    }
    // The text is copied into the callback because input may change before the answer comes. If
    // "ab" was sent and input is "abc" by then, the answer is stored for "ab", and
    // HandleActionSuccess starts a check of "abc".
    const Delegate<void(const Result &)> onChecked(
        this, [this, text = input](const Result &result) { OnChecked(text, result); });
    return CheckInput(input)->Then(onChecked)->Catch(Delegate(this, &ProfanityCheckAction::OnCheckFailed));
}

void ProfanityCheckAction::OnChecked(const std::string &text, const Result &result) {
    cacheInput = text;
    validationResult = result;
    resultReady = true;
    exception = nullptr;
    if (mode == Mode::blacklist)
        SetStatus(IsValid() ? "v" : "f");
    else
        SetStatus(std::string(Type::OfObject(*this).Name()) + " Result:" + NameOf(result.Result));
}

void ProfanityCheckAction::OnCheckFailed(const std::exception_ptr &error) {
    // A failure isn't an answer, so trying the same text again has to send a new request.
    cacheInput.reset();
    exception = error;
    resultReady = true;
    errMsg = MessageOf(error);
}

// Holds back the follow-up for a late answer, which says nothing about the text now in input.
void ProfanityCheckAction::ExecuteSuccessCompleteActions() {
    if (input == cacheInput)
        ClubsActionUIWidget::ExecuteSuccessCompleteActions();
}

void ProfanityCheckAction::HandleActionSuccess() {
    // If the answer is for an earlier text, the current text has been waiting, and is checked now.
    const bool isLate = input != cacheInput;
    // isLate is settled before this call: a callback that puts a new text in input here would
    // otherwise make a current answer look late and have the new text checked twice.
    ClubsActionUIWidget::HandleActionSuccess();
    if (isLate)
        ExecuteAction();
}

void ProfanityCheckAction::OnDestroyed() {
    ActionCompleteCB.Clear();
    ActionFailCB.Clear();
    ClubsActionUIWidget::OnDestroyed();
}

// --- Checking a word list ---

void ProfanityCheckAction::OnStartButtonClicked() {
    if (mode == Mode::blacklist)
        StartProfanityCheck();
    else
        ClubsActionUIWidget::OnStartButtonClicked();
}

void ProfanityCheckAction::StartProfanityCheck() {
    blackListPageIndex = 0;
    blackListIndex = blackListPage = 0;
    words_blacklist = blacklistWords;
    if (!words_blacklist || words_blacklist.IsEmpty())
        return;
    // At least 1, since the next line divides by it.
    itemsPerPage = std::max(itemsPerPage, 1);
    // One page more than the division gives, to hold the remainder: 1400 words at 650 a page make
    // 2 + 1 = 3 pages. With exactly 1300 the third page stays empty.
    blacklistOutputPage.assign(words_blacklist.Count() / size_t(itemsPerPage) + 1, "");
    AddOnce(ActionCompleteCB, {this, &ProfanityCheckAction::ProfanityTestCompleted});
    AddOnce(ActionFailCB, {this, &ProfanityCheckAction::ProfanityTestFailed});
    CheckWord();
}

void ProfanityCheckAction::CheckWord() {
    const Value &word = words_blacklist[blackListIndex];
    input = word.IsText() ? word.AsText() : "";
    ExecuteAction();
    // An empty word isn't sent, so nothing would call back to go on with the next word.
    if (input.empty())
        ProfanityTestCompleted();
}

void ProfanityCheckAction::Report(std::string_view verdict) {
    // Written before moving on, while input still holds the word reported on. The index counts
    // from 0 through the whole list, not within a page.
    blacklistOutputPage[blackListPage] += Format("{0} {1} [{2}]\n", blackListIndex, verdict, input);
    NextProfanityCheck();
}

void ProfanityCheckAction::NextProfanityCheck() {
    if (!IsAlive())
        return;
    ++blackListIndex;
    // With 650 words a page, word 649 fills page 0 and word 650 starts page 1.
    if (++blackListPageIndex == itemsPerPage) {
        blackListPageIndex = 0;
        ++blackListPage;
    }
    if (blackListIndex < words_blacklist.Count())
        return CheckWord();
    for (const std::string &page : blacklistOutputPage)
        Console::Log(page);
}

// --- Name, description and motto ---

static const ProfanityFilterServiceWrapper &ProfanityFilter() {
    return *Norvex::ServiceRef<ProfanityFilterServiceWrapper>();
}

ProfanityCheckAction::Check ProfanityTeamNameCheckAction::CheckInput(const std::string &text) {
    return ProfanityFilter().CheckGuildName(text);
}
ProfanityCheckAction::Check ProfanityDescCheckAction::CheckInput(const std::string &text) {
    return ProfanityFilter().CheckGuildDescription(text);
}
// A motto is held to the same check as a description.
ProfanityCheckAction::Check ProfanityMottoCheckAction::CheckInput(const std::string &text) {
    return ProfanityFilter().CheckGuildDescription(text);
}

void ProfanityCheckAction::Describe(TypeDescription<ProfanityCheckAction> type) {
    using Self = ProfanityCheckAction;
    type.Base<ClubsActionUIWidget>().Fields<&Self::mode, &Self::blacklistWords, &Self::itemsPerPage>();
}
void ProfanityTeamNameCheckAction::Describe(TypeDescription<ProfanityTeamNameCheckAction> type) {
    type.Base<ProfanityCheckAction>();
}
void ProfanityDescCheckAction::Describe(TypeDescription<ProfanityDescCheckAction> type) {
    type.Base<ProfanityCheckAction>();
}
void ProfanityMottoCheckAction::Describe(TypeDescription<ProfanityMottoCheckAction> type) {
    type.Base<ProfanityCheckAction>();
}
DESCRIBED_ENUM(ProfanityCheckAction::Mode, "Tarrowby.ProfanityCheckAction.Mode",
               {"normal", ProfanityCheckAction::Mode::normal}, {"blacklist", ProfanityCheckAction::Mode::blacklist})
DESCRIBED_TYPE(ProfanityCheckAction, "Tarrowby.ProfanityCheckAction")
DESCRIBED_TYPE(ProfanityTeamNameCheckAction, "Tarrowby.ProfanityTeamNameCheckAction")
DESCRIBED_TYPE(ProfanityDescCheckAction, "Tarrowby.ProfanityDescCheckAction")
DESCRIBED_TYPE(ProfanityMottoCheckAction, "Tarrowby.ProfanityMottoCheckAction")

}
