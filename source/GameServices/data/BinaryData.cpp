/*
 * Packs a dictionary into MessagePack bytes once, at construction, and unpacks or fingerprints
 * those bytes on request. The fingerprint is computed at first use and then kept.
 */
#include "GameServices/data/BinaryData.h"

#include "CommonSdk/Data/Fingerprint.h"
#include "GameServices/msgpack/MessagePackPacker.h"
#include "GameServices/msgpack/MessagePackUnpacker.h"
#include "GameServices/msgpack/templates/JSONTemplates.h"

namespace gs::data {

static Bytes ToMessagePack(const Dictionary &tree) {
    msgpack::MessagePackBufferPacker packer;
    msgpack::JSONValueTemplate::instance().write(packer, tree);
    return packer.takeBytes();
}

BinaryData::BinaryData(const Dictionary &obj) : data(std::make_shared<const Bytes>(ToMessagePack(obj))) {}

Dictionary BinaryData::Obj() const {
    if (!data)
        return nullptr;
    msgpack::MessagePackBufferUnpacker unpacker(*data);
    return msgpack::JSONValueTemplate::instance().read(unpacker, nullptr).AsDictionary();
}

int64_t BinaryData::Fingerprint() const {
    // Here 0 stands for not yet computed. Threads that get here together may each compute it, but
    // the bytes never change, so they store the same result.
    if (fingerprint == 0 && data)
        fingerprint = Kelvane::CommonSdk::Fingerprint(*data).ToLong();
    return fingerprint;
}

std::string BinaryData::Base64URLSafe() const {
    MemoryStream bytes;
    bytes.Write(Fingerprint(), std::endian::little);
    return ToBase64Url(bytes.Content());
}

}
