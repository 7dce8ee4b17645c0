#include "GameServices/configuration/DefaultConfiguration.h"

#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/data/Data.h"
#include "GameServices/data/TextLists.h"
#include "GameServices/filter/CallsInIntervalFilter.h"
#include "GameServices/log/Logger.h"

namespace gs::configuration {

using companion::CompanionCommand;

static const log::DefaultLogger configurationLogger("gs.configuration.DefaultConfiguration");

DefaultConfiguration::DefaultConfiguration(environment::Environment &env, persist::Persistence &persistence,
                                           oob::OOBManager &oob, companion::CompanionMessagesNotifier &notifier,
                                           connection::Connection &conn, system::SystemServices &sys)
    : env(env), persistence(persistence), oob(oob), notifier(notifier), conn(conn), sys(sys) {}

DefaultConfiguration::~DefaultConfiguration() = default;

void DefaultConfiguration::OnConstructed() {
    handle = persistence.Register(*this);
    oob.Register(OOB_KEY, *this);
    notifier.Register(*this, CompanionCommand::UPDATE_CONFIGURATION);
    notifier.Register(*this, CompanionCommand::RESET_CONFIGURATION);
    disableUpdates = data::Data::Opt<bool>(env.StartupInfo(), "disableConfigUpdates", false);
    bspRetryTime = data::Data::Opt<int64_t>(env.StartupInfo(), "configBspRetryTime", DEFAULT_BSP_RETRY);
    if (!config)
        StartFromDescriptor();
}

void DefaultConfiguration::StartFromDescriptor() {
    const Value config0 = data::Data::Opt<Value>(env.StartupInfo(), "config0", Dictionary());
    if (!config0.IsDictionary())
        throw APIError("Invalid config0: Expected IDictionary<string, object>, got {0}",
                       Kelvane::CommonSdk::TypeNameOf(config0));
    SetConfig(config0.Clone().AsDictionary());
    labels.clear();
    version = 0;
    oobState = OOB_BOOTSTRAP;
    Save();
}

bool DefaultConfiguration::ConfigSourceBridgeEnabled() const {
    return ConfigSourceReady() && configFingerprint && !configFingerprint->empty();
}

void DefaultConfiguration::SetOverlay(const Dictionary &newOverlay) {
    configurationLogger.Debug("Set Overlay: {0}", newOverlay);
    const Dictionary previous = std::exchange(overlay, newOverlay);
    try {
        ApplyOverlay();
    } catch (const Error &) {
        overlay = previous;
        throw;
    }
    RaiseChange(std::make_shared<ConfigChangedArgs>(
        ConfigChangedArgs{ConfigChangeType::OVERLAY, data::Data::GetKeys(overlay ? overlay : Dictionary())}));
}

static ClientPollConfigResult PollResultOf(const Dictionary &envelope, int32_t timeout) {
    using Code = ClientPollConfigResult::Code;
    if (Lenient<bool>(envelope, "success").value_or(false))
        return {false, "Poll(): completed", Code::Success};
    if (envelope.Has("timeout"))
        return {true, Format("Timed out after {0}ms", timeout), Code::Timeout};
    return {true,
            Format("Poll(): nop request failed, statusCode={0}, error={1}",
                   Lenient<int32_t>(envelope, "statusCode").value_or(0), Lenient<std::string>(envelope, "error")),
            Code::RequestFailed};
}

void DefaultConfiguration::Poll(PollCallback callback, int32_t timeout) {
    timeout = timeout < 0 ? DEFAULT_POLL_TIMEOUT : timeout;
    if (!pollRateLimitDynamicFilter)
        pollRateLimitDynamicFilter = std::make_unique<filter::PollingCallInIntervalFilter>(sys, *this);
    if (pollRateLimitDynamicFilter->ShouldFilter("poll"))
        return callback({true, "Poll(): rate limit reached", ClientPollConfigResult::Code::RateLimitedReached});
    conn.Post("nop", Dictionary{{"source", POLL_SOURCE}},
              {this, [=](const Dictionary &envelope) { callback(PollResultOf(envelope, timeout)); }}, timeout);
}

Value DefaultConfiguration::OobBuildRequest() {
    const int64_t now = sys.EpochMilliseconds();
    if (lastBootstrapRequestTime >= 1 && version < 1 && lastBootstrapRequestTime + bspRetryTime < now)
        oobState = OOB_BOOTSTRAP;
    const OobState state = std::exchange(oobState, oobState == OOB_ACK ? OOB_ACK : OOB_IDLE);
    if (disableUpdates)
        return Dictionary{{"cmd", "ign"}};
    switch (state) {
    case OOB_ACK:
        return Dictionary{{"a", version}};
    case OOB_REQUEST_FULL:
        return Dictionary{{"cmd", "sfc"}};
    case OOB_BOOTSTRAP:
        lastBootstrapRequestTime = now;
        return Dictionary{{"cmd", "bsp"}};
    default:
        return nullptr;
    }
}

void DefaultConfiguration::OobProcessResponse(const Value &payload) {
    if (disableUpdates)
        return;
    const Dictionary answer = payload.AsDictionary();
    const auto callback = Lenient<ResultCallback>(answer, "callback").value_or(nullptr);
    if (answer.Has("d"))
        ApplyDelta(answer, callback);
    else if (answer.Has("c"))
        ApplyFullCopy(answer, "c", callback);
    else
        oobState = OOB_IDLE;

    if (answer.Has("l"))
        SetLabels(answer["l"]);
    if (answer.Has("cf") || !ConfigSourceReady())
        SetFingerprint(Lenient<std::string>(answer, "cf"));
    Save();
}

void DefaultConfiguration::ApplyDelta(const Dictionary &answer, const ResultCallback &callback) {
    const auto from = data::Data::Get<int32_t>(answer, "b");
    const auto to = data::Data::Get<int32_t>(answer, "v");
    oobState = to == version ? OOB_ACK : OOB_REQUEST_FULL;
    if (to == version || from != version)
        return;
    Dictionary changed = nullptr;
    try {
        changed = data::Data::Clone(data::Data::ApplyDelta(config, answer["d"].AsList()));
    } catch (const Error &) {
        return configurationLogger.Error("The delta from {0} to {1} does not fit", from, to, std::current_exception());
    }
    Accept(to, changed, {ConfigChangeType::DELTA, data::Data::GetKeys(answer["d"].IsNull() ? List() : answer["d"])});
    callback({false, "Poll(): delta config change", ConfigChangeType::DELTA});
}

void DefaultConfiguration::ApplyFullCopy(const Dictionary &answer, std::string_view key,
                                         const ResultCallback &callback) {
    const auto to = data::Data::Get<int32_t>(answer, "v");
    const Dictionary copy = data::Data::Get<Dictionary>(answer, key);
    const std::vector<std::string> keys = data::Data::GetKeys(copy);
    Accept(to, data::Data::Clone(copy), {ConfigChangeType::FULL_SYNC, keys});
    callback({false, "Poll(): full config change", ConfigChangeType::FULL_SYNC});
}

void DefaultConfiguration::Accept(int32_t newVersion, const Dictionary &tree, ConfigChangedArgs change) {
    version = newVersion;
    oobState = OOB_ACK;
    SetConfig(tree);
    overlayConfig = nullptr;
    ApplyOverlay();
    RaiseChange(std::make_shared<ConfigChangedArgs>(std::move(change)));
}

void DefaultConfiguration::SetConfig(const Dictionary &tree) {
    config = tree;
    publicConfig = Value(tree).Clone().AsDictionary();
}

void DefaultConfiguration::ApplyOverlay() {
    if (!overlay)
        return;
    if (!overlayConfig)
        overlayConfig = data::Data::Clone(config);
    overlayConfig = data::OverlayUtils::Apply(overlayConfig, data::Data::Clone(overlay), true);
}

void DefaultConfiguration::SetLabels(const Value &list) {
    labels = data::TextsOf(list);
    RaiseLabelsChange();
}

void DefaultConfiguration::SetFingerprint(OptionalText fingerprint) {
    if (std::exchange(configFingerprint, fingerprint) != fingerprint && ConfigSourceReady())
        RaiseFingerprintChange();
}

void DefaultConfiguration::Recover(const std::string &, uint32_t storedVersion, const Dictionary &saved) {
    const Dictionary tree = DictionaryAt(saved, "config");
    if (storedVersion == 0 || !tree)
        return;
    version = Lenient<int32_t>(saved, "version").value_or(0);
    SetConfig(tree);
    oobState = version == 0 ? OOB_BOOTSTRAP : OobState(Lenient<int32_t>(saved, "oob").value_or(OOB_IDLE));
    SetLabels(ValueAt(saved, "labels"));
    SetFingerprint(saved.Has("configFingerprint") ? Lenient<std::string>(saved, "configFingerprint")
                                                  : OptionalText(CONFIG_FINGERPRINT_NOT_DETERMINED));
}

Dictionary DefaultConfiguration::Persist(const std::string &) {
    return {{"version", version},
            {"config", config},
            {"oob", int32_t(oobState)},
            {"labels", data::ListOf(labels)},
            {"configFingerprint", ToValue(configFingerprint)}};
}

void DefaultConfiguration::Save() {
    if (IsAlive())
        handle->Persist();
}

void DefaultConfiguration::OnCompanionDataReceived(std::string_view messageType, const Value &message) {
    const Dictionary sent = DictionaryAt(data::Data::As(message), "overlay");
    if (messageType == CompanionCommand::RESET_CONFIGURATION && overlay) {
        SetOverlay(nullptr);
    } else if (messageType == CompanionCommand::UPDATE_CONFIGURATION && sent) {
        SetOverlay(sent);
        if (Lenient<bool>(message.AsDictionary(), "modifyConfig").value_or(false)) {
            SetConfig(data::Data::Clone(Data()));
            Save();
        }
    }
}

template <typename T>
static void DescribeConfiguration(TypeDescription<T> type) {
    type.template Constructor<environment::Environment &, persist::Persistence &, oob::OOBManager &,
                              companion::CompanionMessagesNotifier &, connection::Connection &,
                              system::SystemServices &>();
}

void DefaultConfiguration::Describe(TypeDescription<DefaultConfiguration> type) { DescribeConfiguration(type); }
DESCRIBED_TYPE(DefaultConfiguration, "gs.configuration.DefaultConfiguration")

void WebConfiguration::Describe(TypeDescription<WebConfiguration> type) { DescribeConfiguration(type); }
DESCRIBED_TYPE(WebConfiguration, "gs.configuration.WebConfiguration")

}
