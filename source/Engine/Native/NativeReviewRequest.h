#pragma once

#include "Foundation/Signal.h"

#include <string>

namespace Norvex {

class IReviewListener {
public:
    virtual ~IReviewListener() = default;
    // Called on any thread.
    virtual void OnReviewFlowComplete(bool success, const std::string &message) = 0;
};

// The native side of reviews, created by FindPlugin.
class IReviewPlugin {
public:
    static constexpr std::string_view ClassName = "com.kelvane.GoogleInAppReview";

    virtual ~IReviewPlugin() = default;
    virtual void PerformInAppReview(std::shared_ptr<IReviewListener> listener) = 0;
};

// The phone's own dialog for rating the app, which doesn't leave the game.
struct NativeReviewRequest {
    using Callback = Delegate<void(bool success, const std::string &message)>;
    // Calls back on the thread of the native side, or at once if the program has no native side.
    static void RequestReview(Callback callback = {});
};

}
