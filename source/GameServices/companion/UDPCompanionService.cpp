#include "GameServices/companion/UDPCompanionService.h"

#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/backend/Backend.h"
#include "GameServices/companion/CompanionDisplay.h"
#include "GameServices/companion/CompanionUtils.h"
#include "GameServices/configuration/Configuration.h"
#include "GameServices/data/Data.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/metrics/MetricsService.h"
#include "GameServices/system/DeviceInfo.h"
#include "GameServices/system/SystemServices.h"

namespace gs::companion {

static Dictionary Announcement(const environment::Environment &env, system::SystemServices &sys,
                               const backend::Backend &backend) {
    return {{"id", "gs"},
            {"gameId", data::Data::Get<std::string>(env.StartupInfo(), "gameId")},
            {"version", ToValue(sys.AppVersion())},
            {"device", ToValue(sys.DeviceInfo().DeviceIdentifier())},
            {"deviceModel", ToValue(sys.DeviceInfo().DeviceModel())},
            {"clientId", ToValue(backend.ClientId())}};
}

UDPCompanionService::UDPCompanionService(const environment::Environment &env, system::SystemServices &sys,
                                         configuration::Configuration &config, metrics::MetricsService &metrics,
                                         CompanionTimeoutService &timeoutService, backend::Backend &backend,
                                         CompanionMessagesNotifier &messagesNotifier)
    : sys(sys), config(config), metrics(metrics), timeoutService(timeoutService), messagesNotifier(messagesNotifier),
      broadcastReceiver(Announcement(env, sys, backend)) {}

void UDPCompanionService::OnConstructed() {
    broadcastReceiver.OnBroadcastReceive.Add({this, &UDPCompanionService::OnBroadcastReceive});
    reader.OnComplete.Add({this, &UDPCompanionService::OnSocketDataComplete});
    reader.OnClose.Add({this, &UDPCompanionService::OnSocketClose});

    SceneObject *host = SceneObject::New("gsUDPCompanionService");
    host->SurviveSceneLoads();
    companionDisplay = host->AddComponent<CompanionDisplay>();
    companionDisplay->SetDeviceId(sys.DeviceInfo().DeviceIdentifier().value_or("").substr(0, 4));
    sys.DelayedExecution(0, {this, &UDPCompanionService::Poll});
}

void UDPCompanionService::OnDispose() {
    broadcastReceiver.Dispose();
    StopClient();
    if (companionDisplay)
        DestroyImmediate(companionDisplay->Host());
}

void UDPCompanionService::Poll() {
    sys.DelayedExecution(0, {this, &UDPCompanionService::Poll});
    broadcastReceiver.Poll();
    if (client)
        reader.Poll(*client);
    SendOn();
}

void UDPCompanionService::OnBroadcastReceive(const CompanionArgs &args) {
    logger.Debug("Broadcast received");
    const OptionalText id = Lenient<std::string>(args.data, CompanionUtils::ID_KEY);
    if (!id)
        return logger.Warn("missing broadcast msg id");
    logger.Info("handling broadcast msg with id: {0}", id);
    if (id == CompanionCommand::CONNECT)
        ConnectToServer(data::Data::Get<std::string>(args.data, CompanionUtils::IP_KEY),
                        data::Data::Get<uint16_t>(args.data, CompanionUtils::PORT_KEY));
}

void UDPCompanionService::ConnectToServer(const std::string &ip, uint16_t port) {
    logger.Debug("TcpListener connection started");
    timeoutService.CancelTimeout();
    metrics.Start();
    StopClient();
    try {
        client.emplace(Socket::Protocol::Tcp).Connect(ip, port);
        reader.Start();
    } catch (...) {
        logger.Warn("Error on end accepting client {0}", std::current_exception());
        StopClient();
    }
    if (companionDisplay)
        companionDisplay->SetVisible(true);
}

void UDPCompanionService::StopClient() {
    client.reset();
    unsent.clear();
}

void UDPCompanionService::OnSocketClose() {
    StopClient();
    metrics.Stop();
    metrics.Clear();
    if (companionDisplay)
        companionDisplay->SetVisible(false);
}

void UDPCompanionService::OnSocketDataComplete() {
    const auto command = data::JSON::Parse<Dictionary>(reader.Data());
    sys.DelayedExecution(0, {this, [this, command] { ProcessData(command); }});
}

void UDPCompanionService::ProcessData(const Dictionary &command) {
    using Command = CompanionCommand;
    const OptionalText type = Lenient<std::string>(command, CompanionUtils::ID_KEY);
    if (!type)
        return;
    logger.Debug("Processing data {0}", command);
    messagesNotifier.Notify(*type, command);

    if (type == Command::READ_CONFIGURATION || type == Command::RESET_CONFIGURATION) {
        const Dictionary keyPaths = DictionaryAt(command, "keyPaths");
        Send({{CompanionUtils::ID_KEY, Command::CONFIGURATION},
              {CompanionUtils::CONFIG_KEY,
               keyPaths ? CompanionUtils::GetConfigFromKeyPaths(config.Data(), keyPaths) : config.Data()}});
    } else if (type == Command::READ_METRICS) {
        Send({{CompanionUtils::ID_KEY, Command::METRICS}, {CompanionUtils::METRICS_KEY, metrics.Summary()}});
    } else if (type == Command::PING) {
        Send({{CompanionUtils::ID_KEY, Command::PONG}});
    } else if (type != Command::UPDATE_CONFIGURATION && type != Command::SHOW_STATS) {
        logger.Warn("Unknown command {0}", type);
    }
}

void UDPCompanionService::Send(const Dictionary &message) {
    if (!client)
        return;
    const Bytes framed = CompanionUtils::Frame(message);
    unsent.insert(unsent.end(), framed.begin(), framed.end());
    SendOn();
}

void UDPCompanionService::SendOn() {
    try {
        if (!unsent.empty())
            unsent.erase(unsent.begin(), unsent.begin() + ptrdiff_t(client->Send(unsent)));
    } catch (...) {
        logger.Debug("Error sending client socket data", std::current_exception());
        unsent.clear();
    }
}

void UDPCompanionService::Describe(TypeDescription<UDPCompanionService> type) {
    type.Constructor<const environment::Environment &, system::SystemServices &, configuration::Configuration &,
                     metrics::MetricsService &, CompanionTimeoutService &, backend::Backend &,
                     CompanionMessagesNotifier &>();
}
DESCRIBED_TYPE(UDPCompanionService, "gs.companion.UDPCompanionService")

}
