#pragma once

#include "Engine/Services/BlockadeToken.h"
#include "Engine/Services/IGameEvent.h"
#include "Foundation/Signal.h"

#include <map>
#include <vector>

namespace Norvex {

// Sent when the kinds of flows in the mask have been blocked or freed.
struct BlockadeEvent : IGameEvent {
    void Reset() override { Mask = 0; }
    // Whether the event is about all these kinds.
    bool Contains(int mask) const { return (mask & Mask) == mask; }
    bool Contains(BlockadeType type) const { return Contains(int(type)); }

    int Mask = 0;
};
struct StartBlockadeEvent : BlockadeEvent {};
struct StopBlockadeEvent : BlockadeEvent {};

// Blocks flows, such as popups, while something else is in progress. A kind of flow is blocked as long as there is a
// token for it. Changes are sent as events on the bus.
class BlockadeService : public Target {
public:
    // Ignores a token that was added already.
    void Add(IBlockadeToken &token);
    void Remove(IBlockadeToken &token);
    void RemoveAll();
    bool ContainsToken(const IBlockadeToken &token) const;

    bool IsBlocked(int mask) const { return (currentMask & mask) != 0; }
    bool IsBlocked(BlockadeType type) const { return IsBlocked(int(type)); }
    // Calls the action at once if none of the kinds is blocked, or else as soon as all are free.
    void WhenNotBlocked(int mask, Action action);
    void WhenNotBlocked(BlockadeType type, Action action) { WhenNotBlocked(int(type), std::move(action)); }

    std::vector<BlockadeTokenInfo> GetActiveBlockadeTokenInfos() const;
    // Returns the classes of the tokens' owners. Each key names all flows that the token blocks; of several tokens with
    // the same flows, only the newest is listed.
    std::map<std::string, std::string> GetActiveTokenInfo() const;

private:
    template <typename Event>
    void UpdateAndDispatchEvent();

    // Logs the remaining tokens if nothing has changed for a minute, since they may have been forgotten.
    void StartTimeoutChecker();
    void CheckTimeout();
    void LogActiveTokens() const;

    // The oldest token first: GetActiveTokenInfo relies on this order.
    std::vector<IBlockadeToken *> blockadeTokens;
    int currentMask = 0;
    float timeoutTime = 0;
    bool isTimeoutCheckerRunning = false;
};

}
