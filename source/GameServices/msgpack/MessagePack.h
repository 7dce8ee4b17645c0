#pragma once

#include "GameServices/msgpack/MessagePackPacker.h"
#include "GameServices/msgpack/MessagePackUnpacker.h"
#include "GameServices/msgpack/templates/Template.h"

namespace gs::msgpack {

class TemplateRegistry;

// Writes and reads whole values: through the template that is given, or else through that of their run-time type.
//
//     const Bytes bytes = msgpack.write(offer);
//     const Offer again = msgpack.read<Offer>(bytes);
//     const Value tree = msgpack.read<Value>(bytes, JSONValueTemplate::instance());
//
// It neither flushes nor closes a stream. Since it builds templates as they are needed, it belongs to one thread at a
// time.
class MessagePack {
public:
    MessagePack();
    // Also uses the templates of the other MessagePack. New templates are added only to this one.
    explicit MessagePack(MessagePack &other);
    explicit MessagePack(std::shared_ptr<TemplateRegistry> registry) : registry(std::move(registry)) {}
    static MessagePack &globalMessagePack();

    MessagePackPacker createPacker(Stream &stream) { return MessagePackPacker(stream); }
    MessagePackBufferPacker createBufferPacker() { return {}; }
    MessagePackUnpacker createUnpacker(Stream &stream) { return MessagePackUnpacker(stream, this); }
    MessagePackBufferUnpacker createBufferUnpacker(ByteView bytes) { return MessagePackBufferUnpacker(bytes, this); }
    MessagePackBufferUnpacker createBufferUnpacker(ByteView bytes, size_t offset, size_t length) {
        return {bytes, offset, length, this};
    }

    TemplateRegistry &Registry() { return *registry; }
    void registerType(const DataType &type);
    void registerTemplate(const DataType &type, std::shared_ptr<const Template<>> tmpl);
    bool unregister(const DataType &type);
    void unregister();
    const Template<> &lookup(const DataType &type);
    // Returns the type's template if it can handle a T, or else null.
    template <typename T>
    const Template<T> *lookup(const DataType &type = DataType::Of<T>()) {
        return dynamic_cast<const Template<T> *>(&lookup(type));
    }

    // The template that writes or reads a value. If null, the one for the value's type is used.
    struct Given {
        Given() : tmpl(nullptr) {}
        template <std::derived_from<Template<>> T>
        Given(const T &tmpl) : tmpl(&tmpl) {}
        const Template<> *tmpl;
    };

    template <typename T>
        requires(!std::derived_from<T, Stream>)
    Bytes write(const T &value, Given given = {}) {
        MessagePackBufferPacker packer;
        writeFrom(packer, Slot::Of(value), given.tmpl);
        return packer.takeBytes();
    }
    template <typename T>
    void write(Stream &stream, const T &value, Given given = {}) {
        MessagePackPacker packer(stream);
        writeFrom(packer, Slot::Of(value), given.tmpl);
    }

    // Reads from bytes or a stream, into a new value or the given one.
    template <typename T, typename Source>
    T read(Source &&source, Given given = {}) {
        return read<T>(source, EmptyValue<T>(), given);
    }
    template <typename T>
    T read(ByteView bytes, T to, Given given = {}) {
        MessagePackBufferUnpacker unpacker(bytes, this);
        readInto(unpacker, Slot::Of(to), given.tmpl);
        return to;
    }
    template <typename T>
    T read(Stream &stream, T to, Given given = {}) {
        MessagePackUnpacker unpacker(stream, this);
        readInto(unpacker, Slot::Of(to), given.tmpl);
        return to;
    }

    template <typename T>
    T fromObject(const Value &source, Given given = {}) {
        return fromObject<T>(source, EmptyValue<T>(), given);
    }
    template <typename T>
    T fromObject(const Value &source, T to, Given given = {}) {
        const Slot slot = Slot::Of(to);
        templateFor(slot, given.tmpl).fromObjectUntyped(source, slot, false);
        return to;
    }

    // Write and read for callers that do not know the type. The template may be null.
    void writeFrom(Packer &packer, const Slot &value, const Template<> *tmpl);
    void readInto(Unpacker &unpacker, const Slot &to, const Template<> *tmpl);

private:
    const Template<> &templateFor(const Slot &slot, const Template<> *given);

    const std::shared_ptr<TemplateRegistry> registry;
};

template <typename T>
T Unpacker::read(T to) {
    readInto(Slot::Of(to), nullptr);
    return to;
}

template <typename T>
T Unpacker::read(const Template<> &tmpl) {
    return read(EmptyValue<T>(), tmpl);
}

template <typename T>
T Unpacker::read(T to, const Template<> &tmpl) {
    readInto(Slot::Of(to), &tmpl);
    return to;
}

}
