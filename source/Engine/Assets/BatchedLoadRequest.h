#pragma once

#include "Foundation/Signal.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Norvex {

class BatchedLoadRequest;

enum class LoadState : int32_t { None, Pending, Loading, Success, Failure, Canceled };

// One item of a batch, a Target that knows how to load itself. It belongs to one batch at a time.
class ILoadable {
public:
    virtual ~ILoadable() = default;

    // Tells its batch LoadStart, and then, at once or later, either LoadSuccess or LoadFailure.
    virtual void StartLoad() = 0;
    // Gives up the work and tells its batch LoadCanceled.
    virtual void CancelLoad() = 0;
    // Names the item in reports.
    virtual std::string AnalyticsInfo() const = 0;

    Norvex::LoadState LoadState() const { return loadState; }
    BatchedLoadRequest *LoadContext() const { return loadContext.Get(); }

private:
    friend BatchedLoadRequest;

    Norvex::LoadState loadState = Norvex::LoadState::None;
    Ref<BatchedLoadRequest> loadContext;
};

// Loads several items together and tells once how that went, when the last one is through:
//
//     request.OnCompleteSuccess.Add(Delegate(this, &OutfitView::SwitchAttachments));
//     for (AttachmentPoint *point : changed)
//         request.Add(*point);
//     request.Execute();
class BatchedLoadRequest : public Target {
public:
    // How a request went that has not wholly succeeded: the names of all items, and of those that ended in each way.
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

    // An item that is in a batch already is ignored.
    void Add(ILoadable &item);
    // Starts the items, those added last first. Without any it succeeds at once.
    void Execute();
    // Items that are through stay as they are; those that have not begun never will.
    void Cancel();
    // Lets go of all items, for the next run.
    void Reset();

    // Those added last come first.
    const std::vector<Ref<ILoadable>> &Items() const { return items; }
    int Count() const { return int(items.size()); }
    int ProcessedCount() const { return int(succeeded.size() + canceled.size() + failed.size()); }
    bool IsComplete() const { return ProcessedCount() == Count(); }
    float Progress() const { return Count() == 0 ? 0 : float(ProcessedCount()) / float(Count()); }

    // What the items tell. From one that is through, or not in this batch, it is ignored.
    void LoadStart(ILoadable &item);
    void LoadSuccess(ILoadable &item);
    void LoadFailure(ILoadable &item, std::string_view message);
    void LoadCanceled(ILoadable &item);
    // Only reported.
    void LoadWarning(const ILoadable &item, std::string_view message);

private:
    bool IsOpen(const ILoadable &item) const;
    // Whoever hears that the batch is complete may end it.
    void Close(ILoadable &item, LoadState state, std::vector<std::string> &names);

    std::vector<Ref<ILoadable>> items;
    // Their names, in the order in which they were through.
    std::vector<std::string> succeeded;
    std::vector<std::string> canceled;
    std::vector<std::string> failed;
};

}
