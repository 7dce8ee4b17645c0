/*
 * Keeps a list of tokens and the union of their masks, and sends an event on the bus when that
 * union changes. Adding and removing tokens both end in UpdateAndDispatchEvent, which stores the
 * new mask before it dispatches, so handlers already see the new state. The list holds plain
 * pointers, so a token must be removed before it is destroyed.
 */
#include "Engine/Services/BlockadeService.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/FrameTime.h"

#include <algorithm>

namespace Norvex {

// In seconds of game time.
static constexpr float tokenTimeoutSecondsInterval = 60;

void BlockadeService::Add(IBlockadeToken &token) {
    if (ContainsToken(token))
        return;
    blockadeTokens.push_back(&token);
    UpdateAndDispatchEvent<StartBlockadeEvent>();
}

void BlockadeService::Remove(IBlockadeToken &token) {
    if (std::erase(blockadeTokens, &token))
        UpdateAndDispatchEvent<StopBlockadeEvent>();
}

void BlockadeService::RemoveAll() {
    if (blockadeTokens.empty())
        return;
    Services::GetLogger<BlockadeService>().Warn("Blockades present on RemoveAll, currentMask: {0}", currentMask);
    blockadeTokens.clear();
    UpdateAndDispatchEvent<StopBlockadeEvent>();
}

bool BlockadeService::ContainsToken(const IBlockadeToken &token) const {
    return std::ranges::find(blockadeTokens, &token) != blockadeTokens.end();
}

template <typename Event>
void BlockadeService::UpdateAndDispatchEvent() {
    // Rebuilt from the tokens instead of clearing bits, since several tokens may block the same
    // kind. With tokens of masks 5 and 4, removing the first leaves 4, and the event below carries
    // 5 ^ 4 = 1.
    const int previousMask = std::exchange(currentMask, 0);
    for (const IBlockadeToken *token : blockadeTokens)
        currentMask |= token->Mask();
    // Moved even if the mask stays the same, so a token that adds no new kind still counts as
    // activity.
    timeoutTime = FrameTime::SinceStart() + tokenTimeoutSecondsInterval;
    if (currentMask == previousMask)
        return;

    Event event;
    event.Mask = previousMask ^ currentMask;
    // Tokens may be removed after the event bus has ended.
    if (const auto events = Services::Event())
        events->Dispatch(event);
    if (previousMask == 0)
        StartTimeoutChecker();
}

void BlockadeService::WhenNotBlocked(int mask, Action action) {
    if (!IsBlocked(mask)) {
        action();
        return;
    }
    // The handler needs its own connection to remove itself, but that exists only after the
    // registration, so the shared pointer is filled in afterwards.
    const auto waiting = std::make_shared<Connection>();
    *waiting = Services::Event()->AddEventHandler<StopBlockadeEvent>([this, mask, action, waiting] {
        // Only other kinds or a part of the mask were freed; the handler stays for the next stop
        // event.
        if (IsBlocked(mask))
            return;
        // Removed before the action runs, which could otherwise be called again by a stop event
        // that it causes itself.
        Services::Event()->RemoveEventHandler<StopBlockadeEvent>(*waiting);
        // The blockades also end when the program is closed during its start. The action must not begin then.
        if (const auto async = Services::Async(); async && !async->Dispatcher())
            return;
        action();
    });
}

std::vector<BlockadeTokenInfo> BlockadeService::GetActiveBlockadeTokenInfos() const {
    std::vector<BlockadeTokenInfo> infos;
    for (const IBlockadeToken *token : blockadeTokens)
        infos.push_back(token->GetInfo());
    return infos;
}

std::map<std::string, std::string> BlockadeService::GetActiveTokenInfo() const {
    std::map<std::string, std::string> ownersByMask;
    for (const BlockadeTokenInfo &info : GetActiveBlockadeTokenInfos())
        if (!info.Mask.empty())
            ownersByMask[info.Mask] = info.OwnerType;
    return ownersByMask;
}

void BlockadeService::StartTimeoutChecker() {
    if (std::exchange(isTimeoutCheckerRunning, true))
        return;
    Services::Async()->AfterDelay(tokenTimeoutSecondsInterval, Delegate(this, &BlockadeService::CheckTimeout));
}

// Changes only move timeoutTime, so a check may come early and then waits for the rest. If the
// last change was at 40 seconds, a check at 60 finds the deadline at 100 and waits 40 more.
void BlockadeService::CheckTimeout() {
    const float remaining = timeoutTime - FrameTime::SinceStart();
    if (currentMask != 0 && remaining > 0) {
        Services::Async()->AfterDelay(remaining, Delegate(this, &BlockadeService::CheckTimeout));
        return;
    }
    isTimeoutCheckerRunning = false;
    if (currentMask != 0)
        LogActiveTokens();
}

void BlockadeService::LogActiveTokens() const {
    ILogProvider *log = Services::GetLogger<BlockadeService>().Warn();
    if (!log)
        return;
    std::string text =
        Format("BlockadeService has had no activity for {0} second(s)! Active Tokens:", tokenTimeoutSecondsInterval);
    for (const IBlockadeToken *token : blockadeTokens)
        text += "\n" + token->ToString();
    log->Log(text);
}

}
