/*
 * Runs operations that depend on each other, using a count of unfinished prerequisites. The
 * handler updates its list once a frame; when an operation ends, its followers join the list, and
 * Complete lowers their counts so that they can start.
 */
#include "Engine/Assets/Bundles/AssetOperations.h"

#include "Hostside/Frames/Console.h"

namespace Norvex {

void BaseAssetOperation::Add(std::shared_ptr<IAssetOperation> follower) {
    // A follower is counted once, however often it is added, because Complete lowers its count
    // only once.
    if (std::ranges::find(next, follower) != next.end())
        return;
    follower->SetPrerequisiteCount(follower->PrerequisiteCount() + 1);
    next.push_back(std::move(follower));
}

void BaseAssetOperation::Start() {
    if (IsCanceled() || started || prerequisiteCount != 0)
        return;
    started = true;
    BeginOperation();
}

bool BaseAssetOperation::Update() {
    if (IsCanceled())
        return false;
    if (started)
        return UpdateOperation() && !IsCanceled();
    // A waiting operation stays in the handler's list and tries to start on each update.
    // UpdateOperation is first called on the update after the start.
    Start();
    return !IsCanceled();
}

void BaseAssetOperation::Complete() {
    Guarded([this] { CompleteOperation(); });
    for (const std::shared_ptr<IAssetOperation> &follower : next)
        follower->SetPrerequisiteCount(follower->PrerequisiteCount() - 1);
}

void BaseAssetOperation::Cancel(bool failure) {
    const bool wasCanceled = IsCanceled();
    result = failure ? Result::Failed : Result::Canceled;
    // Followers are canceled only the first time, with the reason given then.
    if (wasCanceled)
        return;
    for (const std::shared_ptr<IAssetOperation> &follower : next)
        follower->Cancel(failure);
}

void AssetOperationHandler::Add(const std::shared_ptr<IAssetOperation> &operation) {
    if (!Append(operation))
        return;
    operation->Start();
    // One routine serves all operations. An operation added while it runs, even from OnComplete,
    // is picked up by its loop.
    if (pump.IsOver())
        StartRoutine(pump = CompleteOperations());
}

bool AssetOperationHandler::Append(const std::shared_ptr<IAssetOperation> &operation) {
    if (std::ranges::find(operations, operation) != operations.end())
        return false;
    operations.push_back(operation);
    return true;
}

Routine AssetOperationHandler::CompleteOperations() {
    // A callback may end the app's services, and this object with them.
    const Ref<AssetOperationHandler> self(this);
    while (self && IsLoading()) {
        co_await NextFrame();
        UpdateOperations();
        if (self && !IsLoading())
            OnComplete.Raise();
    }
}

void AssetOperationHandler::UpdateOperations() {
    const Ref<AssetOperationHandler> self(this);
    for (size_t index = 0; self && index < operations.size();) {
        const std::shared_ptr<IAssetOperation> operation = operations[index];
        if (operation->Update()) {
            ++index;
            continue;
        }
        // With A running and B waiting for it, the list goes from [A] to [A, B] to [B]. Complete
        // then lowers B's count, and B, now at the same index, can start within this pass. As the
        // list never becomes empty in between, OnComplete isn't raised early.
        for (const std::shared_ptr<IAssetOperation> &follower : operation->Next())
            Append(follower);
        // Removed before Complete, whose callbacks may add operations. The local pointer keeps the
        // operation alive until then.
        operations.erase(operations.begin() + ptrdiff_t(index));
        operation->Complete();
    }
}

}
