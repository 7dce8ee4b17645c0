#include "GameServices/companion/CompanionUtils.h"

#include "Foundation/Lenient.h"
#include "GameServices/data/Data.h"

namespace gs::companion {

Bytes CompanionUtils::Frame(const Value &message) {
    const std::string text = data::JSON::Stringify(message);
    MemoryStream framed;
    framed.Write(uint32_t(text.size()), std::endian::big);
    framed.Write(text);
    return framed.TakeContent();
}

bool CompanionUtils::FromCompanionApp(const Value &message) {
    return ValueAt(data::Data::As(message), BROADCAST_SIGNATURE_KEY) == Value(BROADCAST_SIGNATURE);
}

bool CompanionUtils::IsAnnounceMsg(const Value &message) {
    return ValueAt(data::Data::As(message), ID_KEY) == Value(COMPANION_MSG_ANNOUNCE);
}

Dictionary CompanionUtils::GetConfigFromKeyPaths(const Dictionary &config, const Dictionary &keyPaths) {
    const Dictionary selection;
    for (const auto &[key, selector] : keyPaths) {
        const Value *value = config ? config.Find(key) : nullptr;
        if (value && !selector.IsDictionary())
            selection.Set(key, value->Clone());
        else if (value && value->IsDictionary())
            selection.Set(key, GetConfigFromKeyPaths(value->AsDictionary(), selector.AsDictionary()));
    }
    return selection;
}

}
