#pragma once

#include "Foundation/Signal.h"

#include <string>

namespace Norvex {

class IReviewListener {
public:
    virtual ~IReviewListener() = default;
    // From any thread.
    virtual void OnReviewFlowComplete(bool success, const std::string &message) = 0;
};

// The native side. It is found by the name of its class.
class IReviewPlugin {
public:
    static constexpr std::string_view ClassName = "com.kelvane.GoogleInAppReview";

    virtual ~IReviewPlugin() = default;
    virtual void PerformInAppReview(std::shared_ptr<IReviewListener> listener) = 0;
};

// The phone's own dialog for rating the app without leaving it.
struct NativeReviewRequest {
    using Callback = Delegate<void(bool success, const std::string &message)>;
    // It calls back on the thread of the native side; at once where there is none.
    static void RequestReview(Callback callback = {});
};

}
