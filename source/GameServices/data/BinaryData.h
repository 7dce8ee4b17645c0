#pragma once

#include "Foundation/Bytes.h"
#include "Foundation/Value.h"

#include <atomic>
#include <memory>

namespace gs::data {

// A dictionary as MessagePack bytes, known by their fingerprint. Several threads may read it.
class BinaryData {
public:
    // The bytes may be none.
    explicit BinaryData(std::shared_ptr<const Bytes> data) : data(std::move(data)) {}
    // A tree with objects in it is a MessagePackException.
    explicit BinaryData(const Dictionary &obj);

    // A new tree at every call. Bytes that are no MessagePack fail as in the unpacker, those of anything but a
    // dictionary with a CastError. Small integers read as 32-bit ones.
    Dictionary Obj() const;
    const std::shared_ptr<const Bytes> &Data() const { return data; }
    // 0 without bytes.
    int64_t Fingerprint() const;
    // The fingerprint's bytes, the lowest first.
    std::string Base64URLSafe() const;

private:
    const std::shared_ptr<const Bytes> data;
    // 0 until it is asked for.
    mutable std::atomic<int64_t> fingerprint = 0;
};

}
