#pragma once

#include "Foundation/Bytes.h"
#include "Foundation/Value.h"

#include <atomic>
#include <memory>

namespace gs::data {

// A dictionary as MessagePack bytes, identified by their fingerprint. Several threads may read it.
class BinaryData {
public:
    // The bytes may be null.
    explicit BinaryData(std::shared_ptr<const Bytes> data) : data(std::move(data)) {}
    // Throws a MessagePackException if the tree contains boxed C++ objects (Value::Box).
    explicit BinaryData(const Dictionary &obj);

    // Returns a new tree at every call. Throws the unpacker's errors for invalid MessagePack, and a CastError for
    // anything but a dictionary. Small integers have 32 bits.
    Dictionary Obj() const;
    const std::shared_ptr<const Bytes> &Data() const { return data; }
    // 0 if there are no bytes.
    int64_t Fingerprint() const;
    // Returns the Fingerprint, not the data, in URL-safe Base64, the lowest byte first.
    std::string Base64URLSafe() const;

private:
    const std::shared_ptr<const Bytes> data;
    // 0 until Fingerprint is first called.
    mutable std::atomic<int64_t> fingerprint = 0;
};

}
