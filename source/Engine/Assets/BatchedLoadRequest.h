#pragma once

#include "Foundation/Signal.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Norvex {

class BatchedLoadRequest;

enum class LoadState : int32_t { None, Pending, Loading, Success, Failure, Canceled };

// One item of a batch, which knows how to load itself. An item is a Target, and belongs to one batch at a time.
class ILoadable {
public:
    virtual ~ILoadable() = default;

    // Must call LoadStart of its batch, and then, at once or later, either LoadSuccess or LoadFailure.
    virtual void StartLoad() = 0;
    // Gives up the work and calls LoadCanceled of its batch.
    virtual void CancelLoad() = 0;
    // The item's name in reports.
    virtual std::string AnalyticsInfo() const = 0;

    Norvex::LoadState LoadState() const { return loadState; }
    BatchedLoadRequest *LoadContext() const { return loadContext.Get(); }

private:
    friend BatchedLoadRequest;

    Norvex::LoadState loadState = Norvex::LoadState::None;
    Ref<BatchedLoadRequest> loadContext;
};

// Loads several items together, and raises one signal when the last of them has ended:
//
//     request.OnCompleteSuccess.Add(Delegate(this, &OutfitView::SwitchAttachments));
//     for (AttachmentPoint *point : changed)
//         request.Add(*point);
//     request.Execute();
class BatchedLoadRequest : public Target {
public:
    // The names of the items in a batch that has not wholly succeeded. The first list holds them all.
    struct Context {
        std::vector<std::string> LoadablesAnalyticsInfo;
        std::vector<std::string> SuccessAnalyticsInfos;
        std::vector<std::string> CanceledAnalyticsInfos;
        std::vector<std::string> FailedAnalyticsInfo;
    };

    Signal<BatchedLoadRequest> OnCompleteSuccess;
    Signal<BatchedLoadRequest, const Context &> OnCompleteFail;

    bool CancelPendingOnAnyFailure = false;

    ~BatchedLoadRequest() override { EndLife(); }

    // Ignores an item that is in a batch already.
    void Add(ILoadable &item);
    // Starts the items, beginning with the last one that was added. An empty batch succeeds at once.
    void Execute();
    // Cancels the items that have not ended yet.
    void Cancel();
    // Removes all items, so that the batch can be used again.
    void Reset();

    // The items, beginning with the last one that was added.
    const std::vector<Ref<ILoadable>> &Items() const { return items; }
    int Count() const { return int(items.size()); }
    int ProcessedCount() const { return int(succeeded.size() + canceled.size() + failed.size()); }
    bool IsComplete() const { return ProcessedCount() == Count(); }
    float Progress() const { return Count() == 0 ? 0 : float(ProcessedCount()) / float(Count()); }

    // Called by the items. Ignored for an item that has ended, or that is not in this batch.
    void LoadStart(ILoadable &item);
    void LoadSuccess(ILoadable &item);
    void LoadFailure(ILoadable &item, std::string_view message);
    void LoadCanceled(ILoadable &item);
    // Only logs the message.
    void LoadWarning(const ILoadable &item, std::string_view message);

private:
    bool IsOpen(const ILoadable &item) const;
    // Records that the item has ended. May raise the batch's signal, whose handlers may destroy this object.
    void Close(ILoadable &item, LoadState state, std::vector<std::string> &names);

    std::vector<Ref<ILoadable>> items;
    // The names of the items that have ended, in the order of their ends.
    std::vector<std::string> succeeded;
    std::vector<std::string> canceled;
    std::vector<std::string> failed;
};

}
