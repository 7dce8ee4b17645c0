#pragma once

#include "Engine/Services/BlockadeToken.h"
#include "Engine/Services/IGameEvent.h"
#include "Foundation/Signal.h"

#include <map>
#include <vector>

namespace Norvex {

// Kinds of flows have been blocked or freed: those in the mask.
struct BlockadeEvent : IGameEvent {
    void Reset() override { Mask = 0; }
    // Whether it tells of all these kinds.
    bool Contains(int mask) const { return (mask & Mask) == mask; }
    bool Contains(BlockadeType type) const { return Contains(int(type)); }

    int Mask = 0;
};
struct StartBlockadeEvent : BlockadeEvent {};
struct StopBlockadeEvent : BlockadeEvent {};

// Holds flows back while something is in progress. Whoever needs quiet adds a token with the kinds it wants held; a
// kind is free again when the last token that names it is gone. Changes are told on the event bus.
class BlockadeService : public Target {
public:
    // A token counts once, however often it is added.
    void Add(IBlockadeToken &token);
    void Remove(IBlockadeToken &token);
    void RemoveAll();
    bool ContainsToken(const IBlockadeToken &token) const;

    bool IsBlocked(int mask) const { return (currentMask & mask) != 0; }
    bool IsBlocked(BlockadeType type) const { return IsBlocked(int(type)); }
    // Runs the action at once when none of the kinds is held, else as soon as they are free.
    void WhenNotBlocked(int mask, Action action);
    void WhenNotBlocked(BlockadeType type, Action action) { WhenNotBlocked(int(type), std::move(action)); }

    std::vector<BlockadeTokenInfo> GetActiveBlockadeTokenInfos() const;
    // The class of the owner by the text of the mask; of equal masks the newest.
    std::map<std::string, std::string> GetActiveTokenInfo() const;

private:
    template <typename Event>
    void UpdateAndDispatchEvent();

    // Tells of tokens that seem forgotten: those still held when nothing has changed for a minute.
    void StartTimeoutChecker();
    void CheckTimeout();
    void LogActiveTokens() const;

    // In the order in which they were added.
    std::vector<IBlockadeToken *> blockadeTokens;
    int currentMask = 0;
    float timeoutTime = 0;
    bool isTimeoutCheckerRunning = false;
};

}
