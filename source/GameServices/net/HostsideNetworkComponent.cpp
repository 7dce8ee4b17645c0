/*
 * Polls the running web requests once a frame and turns each one that ends or times out into a
 * single NetworkResult for its callback. WaitForRequest sends a request and adds an entry to
 * `waits`; OnLateUpdate watches the entries, takes out one that has ended and calls back.
 * Cancelling just removes the entry, so its callback never runs.
 */
#include "GameServices/net/HostsideNetworkComponent.h"

#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameLoop.h"

#include <cmath>

namespace gs::net {

void HostsideNetworkComponent::WaitForRequest(std::shared_ptr<WebRequest> request, float timeout,
                                              ResultCallback callback, uint32_t requestId) {
    const auto limit = TimeSpan::FromMilliseconds(std::llround(double(timeout) * 1000));
    // The time-out is in game time. This second limit is in real time, and matters only while the game's time stands
    // still.
    request->SetSilenceLimit(limit + TimeSpan::FromMinutes(1));
    request->Send();
    // Read before the entry is built, since `request` is moved into it.
    const std::pair progress{request->UploadProgress(), request->DownloadedBytes()};
    waits.push_back(
        {std::move(request), limit, std::move(callback), requestId, FrameLoop::Current().GameTime() + limit, progress});
}

void HostsideNetworkComponent::CancelRequest(uint32_t requestId) {
    // Requests without an id share noRequestId, so cancelling by it would drop all of them.
    if (requestId != noRequestId)
        waits.remove_if([&](const Waiting &waiting) { return waiting.requestId == requestId; });
}

bool HostsideNetworkComponent::Waiting::Watch(TimeSpan now) {
    const std::pair present{request->UploadProgress(), request->DownloadedBytes()};
    // The exchange stores the new progress for the next frame. With a time-out of 5 s, data that
    // moves at 3 s puts the expiry at 8 s.
    if (std::exchange(progress, present) != present)
        expiry = now + timeout;
    return request->IsOver() || now >= expiry;
}

NetworkResult HostsideNetworkComponent::Waiting::Result() const {
    if (!request->IsOver() || request->Failure() == WebFailure::Timeout)
        return NetworkResult::Timeout;
    if (request->IsConnectionError())
        return NetworkResult::ConnectFailure;
    const int code = request->ResponseCode();
    // A 404 is a Success here, while a code of 0 gives Unknown.
    return code >= 100 && code <= 599 ? NetworkResult::Success : NetworkResult::Unknown;
}

void HostsideNetworkComponent::OnLateUpdate() {
    const TimeSpan now = FrameLoop::Current().GameTime();
    // A callback may start and cancel requests, so each search starts again. New requests wait for the next frame.
    for (size_t left = waits.size(); left > 0; --left) {
        const auto ended = std::ranges::find_if(waits, [&](Waiting &waiting) { return waiting.Watch(now); });
        if (ended == waits.end())
            return;
        // Moved out and erased before the callback, which may itself call CancelAll or
        // CancelRequest and so change the list.
        const Waiting waiting = std::move(*ended);
        waits.erase(ended);
        Guarded([&] { waiting.callback(waiting.Result()); });
    }
}

}
