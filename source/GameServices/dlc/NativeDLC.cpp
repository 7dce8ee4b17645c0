/*
 * Starts package downloads and turns the downloader's text messages into the events of DLC. Start
 * first polls the configuration, then StartPackage joins its "dlc" part with the caller's manifest
 * and hands the result to the adapter. Answers come back through HostsideDLCComponent on the
 * receiver object: processEvent splits the message, ReadFields sorts its fields by layout, and a
 * NativeDLC handler raises the event. A failed poll takes the last part of that path too, as an
 * InitError.
 */
#include "GameServices/dlc/NativeDLC.h"

#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "Foundation/Text.h"
#include "GameServices/data/Data.h"
#include "GameServices/dlc/HostsideDLCAdapter.h"
#include "Hostside/Scene/SceneObject.h"

namespace gs::dlc {

using configurationv2::ConfigResult;
using data::Data;

// --- Messages of the downloader ---

namespace {

// The indices of an event's fields in its message. 0 means that the message doesn't have the field.
struct Layout {
    std::string_view name;
    // Has to exceed each index below, since ReadFields uses those without further checks.
    size_t fewestFields;
    size_t relativePath;
    size_t absolutePath;
    size_t message;
    size_t code;
};
// Indexed by the value of EventContentsType, so the order here must match that enum. 0 can mean
// "absent" because field 0 is the event's name.
constexpr Layout layouts[] = {
    {"Errors", 3, 0, 0, 1, 2},
    {"Paths", 3, 1, 2, 0, 0},
    {"Mixed", 5, 1, 2, 3, 4},
    {"DlcIdOnly", 0, 0, 0, 0, 0},
};

// The package id is the last field. With the layout "Mixed",
// "event_dlc_file_error,a.png,/c/a.png,Not found,-13,default" gives both paths, the message "Not
// found", the code -13 and the id "default".
DLCEventArgs ReadFields(const std::vector<std::string> &fields, const Layout &layout) {
    if (fields.size() < layout.fewestFields)
        throw DLCException(Format("Event {0} - Arguments length for content type {1} mismatch: expected at least {2}, "
                                  "got {3}. Args = {4}",
                                  fields[0], layout.name, layout.fewestFields, fields.size(), Join(", ", fields)));
    // Keeps two cases apart: a field that the layout lacks becomes an empty text, but one that the
    // downloader marked as missing becomes nullopt.
    const auto text = [&](size_t place) {
        if (place == 0)
            return OptionalText("");
        return fields[place] == INativeDownloader::NoText ? OptionalText() : OptionalText(fields[place]);
    };
    // A code that is not a number becomes 0, the same as no error code.
    const int32_t code = layout.code == 0 ? 0 : TryParse<int32_t>(fields[layout.code]).value_or(0);
    return {text(layout.relativePath), text(layout.absolutePath), text(layout.message), code, fields.back()};
}

}

// The caller's contents value selects the layout, and the message's first field selects the
// handler. An event name that is not in the table raises nothing.
void HostsideDLCComponent::processEvent(const std::string &argument, EventContentsType contents) const {
    if (!DLC)
        return;
    DLC->logger.Debug("HostsideDLCComponent.processEvent({0})", argument);
    static constexpr std::pair<std::string_view, void (NativeDLC::*)(const DLCEventArgs &)> events[] = {
        {"event_dlc_init_error", &NativeDLC::OnInitError},
        {"event_dlc_manifest_ready", &NativeDLC::OnManifestReady},
        {"event_dlc_manifest_error", &NativeDLC::OnManifestError},
        {"event_dlc_file_ready", &NativeDLC::OnFileDownloaded},
        {"event_dlc_file_error", &NativeDLC::OnFileError},
        {"event_dlc_finished", &NativeDLC::OnDLCFinished},
    };
    // Made outside the try block so that the handler below can use it.
    const log::DefaultLogger logger = LoggerFactory::GetLogger<HostsideDLCComponent>();
    try {
        const std::vector<std::string> fields = Split(argument, ",");
        const DLCEventArgs args = ReadFields(fields, layouts[size_t(contents)]);
        for (const auto &[name, raise] : events) {
            if (fields[0] == name)
                return ((*DLC).*raise)(args);
        }
    } catch (...) {
        logger.Error("Error processing event: ", std::current_exception());
    }
}

// Also called by ReportPollFailure, so listeners hear of a failed poll and of the downloader's own
// start errors through the same event.
void NativeDLC::OnInitError(const DLCEventArgs &args) {
    logger.Debug("OnInitError: {0}", args.ErrorMessage);
    Raise(InitError, {{}, {}, args.ErrorMessage, args.ErrorCode, args.dlcId});
}

void NativeDLC::OnManifestReady(const DLCEventArgs &args) {
    logger.Debug("OnManifestReady: {0}", args.AbsolutePath);
    // Builds new arguments instead of passing args on, so the unused message is nullopt rather
    // than the empty text from ReadFields.
    Raise(ManifestReady, {args.RelativePath, args.AbsolutePath, {}, 0, args.dlcId});
}

void NativeDLC::OnManifestError(const DLCEventArgs &args) {
    logger.Debug("OnManifestError: {0}: {1}", args.AbsolutePath, args.ErrorMessage);
    Raise(ManifestError, args);
}

void NativeDLC::OnFileDownloaded(const DLCEventArgs &args) {
    logger.Debug("OnFileDownloaded: {0}", args.AbsolutePath);
    Raise(FileReady, {args.RelativePath, args.AbsolutePath, {}, 0, args.dlcId});
}

void NativeDLC::OnFileError(const DLCEventArgs &args) {
    logger.Debug("OnFileError: {0}: {1}", args.AbsolutePath, args.ErrorMessage);
    Raise(FileError, args);
}

void NativeDLC::OnDLCFinished(const DLCEventArgs &args) {
    logger.Debug("OnDLCFinished");
    Raise(DLCFinished, {{}, {}, {}, 0, args.dlcId});
}

// --- The client ---

NativeDLC::NativeDLC(system::SystemServices &system, const environment::Environment &environment,
                     configurationv2::ConfigurationV2 &configuration, DLCAdapter &adapter)
    : system(system), environment(environment), configuration(configuration), adapter(adapter),
      logger(LoggerFactory::GetLogger<NativeDLC>()) {}

// The receiver must exist and its component must know this object before adapter.Init, so that the
// downloader's messages find their target.
void NativeDLC::OnConstructed() {
    system.OnBackground.Add(Delegate(this, &NativeDLC::OnBackground));
    pollTimeout = Data::Opt<int32_t>(environment.StartupInfo(), "timeout", DEFAULT_TIMEOUT);
    receiver = SceneObject::New(*environment.Qualify(std::string(INativeDownloader::ReceiverName)));
    // Downloads may go on while scenes change, and their messages are addressed to this object by
    // name.
    receiver->SurviveSceneLoads();
    receiver->AddComponent<HostsideDLCComponent>()->DLC = this;
    adapter.Init();
}

// The receiver survives scene loads and its component refers to this object, so it has to be
// removed explicitly.
void NativeDLC::OnDispose() { Destroy(receiver); }

void NativeDLC::Start(const OptionalText &dlcID, const Dictionary &manifest, int32_t priority, bool forceUpdate) {
    // Captures the arguments by value, because the poll may answer after Start has returned.
    const auto onPolled = [this, dlcID, manifest, priority, forceUpdate](const ConfigResult &result) {
        if (result.IsSuccess())
            StartPackage(dlcID.value_or(std::string(DEFAULT_ID)), manifest, priority, forceUpdate);
        else
            ReportPollFailure(result, dlcID);
    };
    configuration.Poll({this, onPolled}, pollTimeout);
}

// The "dlc" part may hold one description per package id, or be a single description for all. If
// it has an entry "maps", the id "maps" gets that entry, and an id without an entry gets the whole
// part.
void NativeDLC::StartPackage(const std::string &processedId, const Dictionary &manifest, int32_t priority,
                             bool forceUpdate) {
    const Dictionary dlcConfig = Data::Opt<Dictionary>(configuration.Gs(), "dlc", nullptr);
    const Dictionary own = DictionaryAt(dlcConfig, processedId);
    const Dictionary chosen = own ? own : dlcConfig;
    // Without a manifest the configuration is passed on as it is, or no JSON at all if there is
    // none.
    if (!manifest) {
        const OptionalText json = chosen ? OptionalText(data::JSON::Stringify(chosen)) : OptionalText();
        return adapter.Start(processedId, json, priority, forceUpdate);
    }
    const Dictionary description = chosen ? chosen : Dictionary();
    // A manifest from the configuration wins over the caller's, which is then ignored with a
    // warning.
    if (description.Has("manifest"))
        logger.Warn("manifest already exists. Can't override for dlcID: {0}", processedId);
    else
        description.Set("manifest", manifest);
    adapter.Start(processedId, data::JSON::Stringify(description), priority, forceUpdate);
}

// Only a timeout gets its own text, which replaces the result's message. With a limit of 1000 the
// listeners get "Connection error: request timeout (client timeout set to 1000ms)" and the code
// -113. Other failures keep their message and get -112.
void NativeDLC::ReportPollFailure(const ConfigResult &result, const OptionalText &dlcID) {
    std::string message = result.Message.value_or("");
    if (result.IsTimeout()) {
        message = Format("request timeout (client timeout set to {0}ms)", pollTimeout);
        logger.Info("DLC.start callback: poll request: {0}", message);
    } else {
        logger.Warn("DLC.start callback: Error from poll: {0}", message);
    }
    const DLCError code = result.IsTimeout() ? DLCError::TIMEOUT_ERROR : DLCError::CONNECTION_ERROR;
    OnInitError({{}, {}, "Connection error: " + message, int32_t(code), dlcID.value_or(std::string(DEFAULT_ID))});
}

OptionalText NativeDLC::ResolvePath(const std::string &pathname, bool dlcPriority) {
    return adapter.ResolvePath(pathname, dlcPriority);
}

DLC::Listing NativeDLC::GetDirectoryListing(const std::string &directory) {
    return adapter.GetDirectoryListing(directory);
}

void NativeDLC::SetFileDownloadPriority(const std::string &pathname, int32_t priority, const std::string &dlcId) {
    adapter.SetFileDownloadPriority(pathname, priority, dlcId);
}

void NativeDLC::FetchManifest(const std::string &dlcId) { adapter.FetchManifest(dlcId); }

void HostsideDLCComponent::Describe(TypeDescription<HostsideDLCComponent> type) {
    type.Base<Component>()
        .Methods<&HostsideDLCComponent::onDLCEventReceived, &HostsideDLCComponent::onDLCErrorEventReceived,
                 &HostsideDLCComponent::onDLCFileEventReceived, &HostsideDLCComponent::onDLCFileErrorEventReceived>();
}
// Lists the constructor's parameter types in their order, so a change to the constructor needs the
// same change here.
void NativeDLC::Describe(TypeDescription<NativeDLC> type) {
    type.Constructor<system::SystemServices &, const environment::Environment &, configurationv2::ConfigurationV2 &,
                     DLCAdapter &>();
}
DESCRIBED_TYPE(HostsideDLCComponent, "gs.dlc.HostsideDLCComponent")
DESCRIBED_TYPE(NativeDLC, "gs.dlc.NativeDLC")

}
