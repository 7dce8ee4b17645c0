#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Frames/Routine.h"

#include <memory>
#include <vector>

namespace Norvex {

// A step of loading that takes several frames, and that may have to wait for other steps.
class IAssetOperation {
public:
    using Followers = std::vector<std::shared_ptr<IAssetOperation>>;
    enum class Result : int32_t { Unknown, Succeeded, Failed, Canceled };

    virtual ~IAssetOperation() = default;

    // The number of operations that this one waits for; it begins at 0.
    virtual int32_t PrerequisiteCount() const = 0;
    virtual void SetPrerequisiteCount(int32_t count) = 0;
    virtual const Followers &Next() const = 0;
    // Stays Unknown, even after a success, until Cancel makes it Failed or Canceled.
    virtual Result OperationResult() const = 0;

    // Makes this operation a prerequisite of the follower.
    virtual void Add(std::shared_ptr<IAssetOperation> follower) = 0;
    virtual void Start() = 0;
    // Returns true while the operation runs.
    virtual bool Update() = 0;
    // Calls the callbacks that wait for the operation. Called once, also after a cancellation.
    virtual void Complete() = 0;
    // Cancels this operation and all that wait for it. With `failure`, the result is Failed, otherwise Canceled.
    virtual void Cancel(bool failure) = 0;
};

class BaseAssetOperation : public IAssetOperation {
public:
    int32_t PrerequisiteCount() const override { return prerequisiteCount; }
    void SetPrerequisiteCount(int32_t count) override { prerequisiteCount = count; }
    const Followers &Next() const override { return next; }
    Result OperationResult() const override { return result; }

    void Add(std::shared_ptr<IAssetOperation> follower) override;
    void Start() override;
    bool Update() override;
    void Complete() override;
    void Cancel(bool failure) override;

protected:
    virtual void BeginOperation() = 0;
    virtual bool UpdateOperation() = 0;
    virtual void CompleteOperation() = 0;

    bool IsCanceled() const { return result != Result::Unknown; }

private:
    bool started = false;
    Followers next;
    int32_t prerequisiteCount = 0;
    Result result = Result::Unknown;
};

// Updates the operations once a frame, as long as there are any. Followers are added when the operation that they wait
// for ends.
class AssetOperationHandler : public Target, private RoutineOwner {
public:
    // Adds the operation and starts it.
    void Add(const std::shared_ptr<IAssetOperation> &operation);
    bool IsLoading() const { return !operations.empty(); }

    // Raised each time when no operation is left.
    Signal<AssetOperationHandler> OnComplete;

private:
    // Returns false if the operation is in the list already.
    bool Append(const std::shared_ptr<IAssetOperation> &operation);
    Routine CompleteOperations();
    void UpdateOperations();

    IAssetOperation::Followers operations;
    Routine pump;
};

}
