#include "GameServices/companion/BroadcastReceiver.h"

#include "GameServices/companion/CompanionUtils.h"
#include "GameServices/data/Data.h"

namespace gs::companion {

BroadcastReceiver::BroadcastReceiver(Dictionary manifest) : manifest(std::move(manifest)) {
    try {
        client.emplace(Socket::Protocol::Udp).Bind("0.0.0.0", CompanionSetting::PELLOQ_COMPANION_PORT);
    } catch (...) {
        logger.Warn("UdpClient create error {0}", std::current_exception());
        Dispose();
    }
}

void BroadcastReceiver::Poll() {
    try {
        std::string sender;
        const std::optional<size_t> size = client ? client->Receive(buffer, &sender) : std::nullopt;
        if (!size)
            return;
        const std::string_view text = ByteView(buffer).Text().substr(0, *size).substr(CompanionUtils::LENGTH_SIZE);
        logger.Debug("Broadcast receive: {0}", text);
        const Value message = data::JSON::LaxParse(text);
        if (!CompanionUtils::FromCompanionApp(message))
            return;
        if (CompanionUtils::IsAnnounceMsg(message))
            Announce(sender);
        OnBroadcastReceive.Raise({message.AsDictionary()});
    } catch (...) {
        logger.Warn("Broadcast receive error {0}", std::current_exception());
        Dispose();
    }
}

void BroadcastReceiver::Announce(const std::string &ip) const {
    try {
        Socket socket(Socket::Protocol::Udp);
        socket.Connect(ip, CompanionSetting::PELLOQ_COMPANION_PORT);
        socket.Send(CompanionUtils::Frame(manifest));
    } catch (...) {
        logger.Warn("UdpClient create error {0}", std::current_exception());
    }
}

}
