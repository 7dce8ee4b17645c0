#pragma once

#include "Game/Debug/IDebugService.h"

#include "Foundation/Types.h"

#include <string>

// Loggers of faulty states of live events. Each writes its line once in each run of the game.
namespace Tarrowby {

class LegacyGemModel;

// Logs that several events of one class run at once.
class DuplicateGemModelDebugLogger final : public IDuplicateGemModelDebugLogger {
public:
    void LogSnapshot() override;
    static std::string EventData(const LegacyGemModel &model);

    static void Describe(TypeDescription<DuplicateGemModelDebugLogger> type);

private:
    bool alreadyLogged = false;
};

// Logs events that the servers hold as completed.
class CompletedEventGemModelDebugLogger final : public IDebugSnapshotLogger {
public:
    void LogSnapshot() override;
    static std::string EventData(const LegacyGemModel &model) { return DuplicateGemModelDebugLogger::EventData(model); }

    static void Describe(TypeDescription<CompletedEventGemModelDebugLogger> type);

private:
    bool alreadyLogged = false;
};

}
