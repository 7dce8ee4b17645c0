/*
 * Starts the native review dialog and wraps the caller's callback in a listener that the native
 * side can hold until the flow ends.
 */
#include "Engine/Native/NativeReviewRequest.h"

#include "Engine/Native/FindPlugin.h"

namespace Norvex {

namespace {

struct ReviewListener final : IReviewListener {
    explicit ReviewListener(NativeReviewRequest::Callback callback) : callback(std::move(callback)) {}
    void OnReviewFlowComplete(bool success, const std::string &message) override { callback(success, message); }

    const NativeReviewRequest::Callback callback;
};

}

void NativeReviewRequest::RequestReview(Callback callback) {
    // The callback is moved only in this branch, so the other one can still call it.
    if (const auto plugin = FindPlugin<IReviewPlugin>())
        plugin->PerformInAppReview(std::make_shared<ReviewListener>(std::move(callback)));
    else
        callback(false, "This platform has no reviews within the app");
}

}
