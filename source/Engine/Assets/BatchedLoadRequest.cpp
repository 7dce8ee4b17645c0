/*
 * Drives a batch of items through their load states and sums up how they ended. Execute starts the
 * pending items, which report back through LoadStart, LoadSuccess, LoadFailure or LoadCanceled.
 * Every end goes through Close, which files the item's name in one of three lists and raises a
 * signal once the lists together are as long as the batch.
 */
#include "Engine/Assets/BatchedLoadRequest.h"

#include "Foundation/Format.h"
#include "Hostside/Frames/Console.h"

namespace Norvex {

void BatchedLoadRequest::Add(ILoadable &item) {
    // An item keeps its batch even after it has ended, so it can be added again only after Reset.
    if (item.loadContext)
        return;
    item.loadContext = this;
    item.loadState = LoadState::Pending;
    // Adding A, B and C gives C, B, A, which is also the order of starting.
    items.insert(items.begin(), &item);
}

void BatchedLoadRequest::Execute() {
    if (items.empty())
        return OnCompleteSuccess.Raise();
    // A copy, since an item may end at once, and its callback may destroy or refill the batch.
    for (const Ref<ILoadable> &item : std::vector(items))
        if (item && item->loadContext == this && item->loadState == LoadState::Pending)
            item->StartLoad();
}

void BatchedLoadRequest::Cancel() {
    for (const Ref<ILoadable> &item : std::vector(items))
        if (item && IsOpen(*item))
            item->CancelLoad();
}

void BatchedLoadRequest::Reset() {
    // Stops no running work. Detached items are no longer open, so their late reports change
    // nothing here.
    for (const Ref<ILoadable> &item : items)
        if (item)
            item->loadContext = nullptr;
    items.clear();
    succeeded.clear();
    canceled.clear();
    failed.clear();
}

void BatchedLoadRequest::LoadStart(ILoadable &item) {
    if (IsOpen(item))
        item.loadState = LoadState::Loading;
}

void BatchedLoadRequest::LoadSuccess(ILoadable &item) {
    // A success without a preceding LoadStart is dropped, and the batch would then stay
    // incomplete.
    if (IsOpen(item) && item.loadState == LoadState::Loading)
        Close(item, LoadState::Success, succeeded);
}

void BatchedLoadRequest::LoadFailure(ILoadable &item, std::string_view message) {
    if (!IsOpen(item))
        return;
    Console::Error(Format("Batched asset: {0}, failure: {1}", item.AnalyticsInfo(), message));
    // Decided before Close, because closing the last item raises a signal whose handlers may
    // destroy this object. With 3 items and none ended, 0 + 1 < 3 cancels the others; with 2
    // ended, nothing is left to cancel.
    const bool cancelsOthers = CancelPendingOnAnyFailure && ProcessedCount() + 1 < Count();
    Close(item, LoadState::Failure, failed);
    if (cancelsOthers)
        Cancel();
}

void BatchedLoadRequest::LoadCanceled(ILoadable &item) {
    if (IsOpen(item))
        Close(item, LoadState::Canceled, canceled);
}

void BatchedLoadRequest::LoadWarning(const ILoadable &item, std::string_view message) {
    Console::Warning(Format("Batched asset: {0}, warning: {1}", item.AnalyticsInfo(), message));
}

bool BatchedLoadRequest::IsOpen(const ILoadable &item) const {
    return item.loadContext == this && (item.loadState == LoadState::Pending || item.loadState == LoadState::Loading);
}

void BatchedLoadRequest::Close(ILoadable &item, LoadState state, std::vector<std::string> &names) {
    item.loadState = state;
    names.push_back(item.AnalyticsInfo());
    if (!IsComplete())
        return;
    // With 3 items, 2 successes and 1 cancellation complete the batch, but 2 is not 3, so it
    // fails.
    if (succeeded.size() == items.size())
        return OnCompleteSuccess.Raise();
    // Holds copies of the lists, so handlers can still read it after they reset the batch.
    Context context{{}, succeeded, canceled, failed};
    for (const Ref<ILoadable> &each : items)
        if (each)
            context.LoadablesAnalyticsInfo.push_back(each->AnalyticsInfo());
    OnCompleteFail.Raise(context);
}

}
