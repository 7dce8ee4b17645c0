/*
 * Keeps at most one profile for the process and collects its measurements until the run ends.
 * Start creates the profile, which opens the trace file at once; trace samples are streamed there,
 * while the other records stay in memory. Ending the run destroys the profile, and its destructor
 * completes the trace and writes the report. A scene object that survives scene loads can listen
 * for the key combination that ends the run.
 */
#include "Engine/Utilities/TimeProfiler.h"

#include "Engine/Utilities/NativeUtils.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Drawing/Graphics.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Window/Input.h"

namespace Norvex {

namespace {

// The profile exists exactly while a run is active. The host is added separately, so a run can be
// without one.
struct ProfilerRun {
    std::optional<TimeProfile> profile;
    Ref<SceneObject> host;
};
constinit ProcessWide<ProfilerRun> profilerRun;

}

// The folder member is declared before the trace and so is initialized first, which FileName
// relies on when the trace is opened.
TimeProfile::TimeProfile(std::filesystem::path folder)
    : folder(std::move(folder)), trace(FileName("json"), std::ios::binary) {
    trace << R"({"traceEvents": [)" << std::flush;
}

TimeProfile::~TimeProfile() {
    // The JSON array and object are closed only here, so the trace is incomplete JSON while the
    // run lasts.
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
        // The map lists the records by name, not by start. A sample that was never ended appears
        // with 0.00ms.
        for (const auto &[name, record] : multiFrameRecords)
            report << Format("[{0:0.00}ms] {1}\n", record.milliseconds, name);
    }
    if (!timeSinceStartupRecords.empty()) {
        report << "\n\n-------- Time Since Startup Records [time, memory, tex memory] --------\n";
        for (const std::string &line : timeSinceStartupRecords)
            report << line << "\n";
    }
}

// The time is read at each call, so the trace is named after the start of the run and the report
// after its end.
std::filesystem::path TimeProfile::FileName(std::string_view extension) const {
    return folder / Format("TimeProfiler-{0:yyyy-MM-dd_hh-mm-ss}.{1}", DateTime::Now(), extension);
}

// The new record's stopwatch starts as it is created.
void TimeProfile::BeginSample(std::string_view name) { profileStack.push_back({std::string(name)}); }

// Ends the innermost open sample: after beginning A and then B, the first call ends B. Without the
// flag the measurement is discarded.
void TimeProfile::EndSample(bool includeInSingleFrameRecords) {
    if (profileStack.empty()) {
        Console::Error("EndSample called without a matching BeginSample call with name");
        return;
    }
    const Record record = std::move(profileStack.back());
    profileStack.pop_back();
    if (includeInSingleFrameRecords)
        singleFrameRecords.push_back(
            Format("[{0:n0}ms] {1}", int64_t(record.stopwatch.Elapsed().TotalMilliseconds()), record.name));
}

void TimeProfile::BeginMultiFrameSample(const std::string &name) {
    // An existing record is left as it is, so a second start does not restart its stopwatch.
    if (!multiFrameRecords.try_emplace(name).second)
        Console::Error("BeginMultiFrameSample called with a key that was already started: " + name);
}

void TimeProfile::EndMultiFrameSample(const std::string &name) {
    const auto record = multiFrameRecords.find(name);
    if (record == multiFrameRecords.end())
        Console::Error("EndMultiFrameSample called with a key that was not started with BeginMultiFrameSample: " +
                       name);
    else
        record->second.milliseconds = record->second.stopwatch.Elapsed().TotalMilliseconds();
}

void TimeProfile::AddTimeSinceStartupSample(std::string_view name) {
    // Dividing by 2 to the power of 20 turns bytes into MiB: 3,145,728 bytes give 3.
    const float texturesInMiB = float(GraphicsTexture::TotalBytes()) / (1 << 20);
    timeSinceStartupRecords.push_back(Format("[{0:0.00}, {1}, {2}] {3}", FrameTime::UnscaledSinceStart(),
                                             NativeUtils::GetMemoryUsage(), texturesInMiB, name));
}

void TimeProfile::WriteSample(std::string_view name, double start, double duration) {
    // The threshold is in milliseconds and the duration in microseconds. With a threshold of 5, a
    // sample of 4999 is skipped and one of 5000 is written.
    if (duration < 1000 * double(ThreshHoldInMs))
        return;
    // The exchange returns the previous value, so every event but the first is preceded by a
    // comma, as the JSON array requires.
    trace << (std::exchange(hasTraced, true) ? "," : "")
          << Format(R"({{"name": {0}, "cat": "PERF", "ph": "X", "pid": 1, "tid": 1, "ts": {1}, "dur": {2}}})",
                    Json::Stringify(name), start, duration);
}

// The pointer becomes invalid when the run ends or a new one starts, so it should not be stored.
TimeProfile *TimeProfiler::Running() {
    std::optional<TimeProfile> &profile = profilerRun.Get().profile;
    return profile ? &*profile : nullptr;
}

void TimeProfiler::Start() {
    // This also removes the previous run's host, so AddComponent is needed again for the new run.
    End();
    profilerRun.Get().profile.emplace(Folders::PersistentData());
}

void TimeProfiler::AddComponent() {
    // One host is enough; a second would react to the same keys.
    if (profilerRun.Get().host)
        return;
    SceneObject *host = SceneObject::New("TimeProfilerComponent");
    host->AddComponent<TimeProfileComponent>();
    host->SurviveSceneLoads();
    profilerRun.Get().host = host;
}

void TimeProfiler::End() {
    // Destroying the profile writes the files. Without a run this has no effect.
    profilerRun.Get().profile.reset();
    Destroy(std::exchange(profilerRun.Get().host, {}));
}

void TimeProfileComponent::OnUpdate() {
    // The key must go down in this frame while either Shift is already held. Ending the run also
    // destroys the object that carries this component, so nothing should follow the call.
    if (Input::WentDown(KeyCode('l')) && (Input::IsHeld(KeyCode::LeftShift) || Input::IsHeld(KeyCode::RightShift)))
        TimeProfiler::FlushToFile();
}

}
