#pragma once

#include "Game/Debug/IDebugService.h"

#include "Foundation/Types.h"

#include <string>

// Write a line to the log, once in each run, when the live events are in a state that should never be.
namespace Tarrowby {

class LegacyGemModel;

// Several events of one class run at once.
class DuplicateGemModelDebugLogger final : public IDuplicateGemModelDebugLogger {
public:
    void LogSnapshot() override;
    static std::string EventData(const LegacyGemModel &model);

    static void Describe(TypeDescription<DuplicateGemModelDebugLogger> type);

private:
    bool alreadyLogged = false;
};

// The servers hold events as completed.
class CompletedEventGemModelDebugLogger final : public IDebugSnapshotLogger {
public:
    void LogSnapshot() override;
    static std::string EventData(const LegacyGemModel &model) { return DuplicateGemModelDebugLogger::EventData(model); }

    static void Describe(TypeDescription<CompletedEventGemModelDebugLogger> type);

private:
    bool alreadyLogged = false;
};

}
