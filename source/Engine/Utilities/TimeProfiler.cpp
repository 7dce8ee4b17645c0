#include "Engine/Utilities/TimeProfiler.h"

#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameTime.h"

namespace Norvex {

namespace {

double MillisecondsSince(TimeSpan start) { return (Clock::Current().Monotonic() - start).TotalMilliseconds(); }

}

TimeProfile::TimeProfile(std::filesystem::path folder)
    : folder(std::move(folder)), trace(FileName("json"), std::ios::binary) {
    trace << R"({"traceEvents": [)" << std::flush;
}

TimeProfile::~TimeProfile() {
    trace << "]}";
    if (singleFrameRecords.empty() && multiFrameRecords.empty() && timeSinceStartupRecords.empty())
        return;
    std::ofstream report(FileName("txt"), std::ios::binary);
    if (!singleFrameRecords.empty()) {
        report << "-------- Single-frame Records --------\n";
        for (const std::string &line : singleFrameRecords)
            report << line << "\n";
        report << "\n";
    }
    if (!multiFrameRecords.empty()) {
        report << "-------- Multi-frame Records --------\n";
        for (const auto &[name, record] : multiFrameRecords)
            report << Format("[{0:0.00}ms] {1}\n", record.milliseconds, name);
    }
    if (!timeSinceStartupRecords.empty()) {
        report << "\n\n-------- Time Since Startup Records [time, memory] --------\n";
        for (const std::string &line : timeSinceStartupRecords)
            report << line << "\n";
    }
}

std::filesystem::path TimeProfile::FileName(std::string_view extension) const {
    return folder / Format("TimeProfiler-{0:yyyy-MM-dd_hh-mm-ss}.{1}", DateTime::Now(), extension);
}

void TimeProfile::BeginSample(std::string_view name) {
    profileStack.push_back({std::string(name), Clock::Current().Monotonic()});
}

void TimeProfile::EndSample(bool includeInSingleFrameRecords) {
    if (profileStack.empty()) {
        Console::Error("EndSample called without a matching BeginSample call with name");
        return;
    }
    const Record record = std::move(profileStack.back());
    profileStack.pop_back();
    if (includeInSingleFrameRecords)
        singleFrameRecords.push_back(Format("[{0:n0}ms] {1}", int64_t(MillisecondsSince(record.start)), record.name));
}

void TimeProfile::BeginMultiFrameSample(const std::string &name) {
    if (!multiFrameRecords.try_emplace(name, MultiFrameRecord{Clock::Current().Monotonic()}).second)
        Console::Error("BeginMultiFrameSample called with a key that was already started: " + name);
}

void TimeProfile::EndMultiFrameSample(const std::string &name) {
    const auto record = multiFrameRecords.find(name);
    if (record == multiFrameRecords.end())
        Console::Error("EndMultiFrameSample called with a key that was not started with BeginMultiFrameSample: " +
                       name);
    else
        record->second.milliseconds = MillisecondsSince(record->second.start);
}

void TimeProfile::AddTimeSinceStartupSample(std::string_view name) {
    const double memoryInMiB = double(Device::MemoryUsage()) / (1 << 20);
    timeSinceStartupRecords.push_back(
        Format("[{0:0.00}, {1:0.00}] {2}", FrameTime::UnscaledSinceStart(), memoryInMiB, name));
}

void TimeProfile::WriteSample(std::string_view name, double start, double duration) {
    trace << (std::exchange(hasTraced, true) ? "," : "")
          << Format(R"({{"name": {0}, "cat": "PERF", "ph": "X", "pid": 1, "tid": 1, "ts": {1}, "dur": {2}}})",
                    Json::Stringify(name), start, duration);
}

}
