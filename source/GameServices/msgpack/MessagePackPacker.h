#pragma once

#include "GameServices/msgpack/Output.h"
#include "GameServices/msgpack/Packer.h"

namespace gs::msgpack {

// Writes MessagePack, every integer in the shortest form that holds it. Texts and bytes are both written as fixraw, raw
// 16 or raw 32, never as str 8, bin or an extension type.
class MessagePackPacker : public AbstractPacker {
public:
    explicit MessagePackPacker(Stream &stream) : MessagePackPacker(std::make_shared<StreamOutput>(stream)) {}
    explicit MessagePackPacker(std::shared_ptr<Output> outp) : outp(std::move(outp)) {}

    using Packer::write;
    Packer &write(const Value &value) final;
    Packer &writeNil() final;
    Packer &writeArrayBegin(int32_t size) final;
    Packer &writeArrayEnd(bool check = true) final;
    Packer &writeMapBegin(int32_t size) final;
    Packer &writeMapEnd(bool check = true) final;

    // Forgets the open containers.
    void reset() { stack.clear(); }
    void flush() override { outp->flush(); }
    void close() override { outp->close(); }

protected:
    const std::shared_ptr<Output> outp;

private:
    void writeBoolean(bool value) final;
    void writeByte(int8_t value) final { writeLong(value); }
    void writeUByte(uint8_t value) final { writeULong(value); }
    void writeShort(int16_t value) final { writeLong(value); }
    void writeUShort(uint16_t value) final { writeULong(value); }
    void writeInt(int32_t value) final { writeLong(value); }
    void writeUInt(uint32_t value) final { writeULong(value); }
    void writeLong(int64_t value) final;
    void writeULong(uint64_t value) final;
    void writeFloat(float value) final;
    void writeDouble(double value) final;
    void writeByteArray(ByteView bytes) final;
    void writeString(std::string_view text) final;
    std::string describeMissing(int64_t count) const final;

    void writeSize(uint8_t shortForm, int32_t shortLimit, uint8_t form16, int32_t size);
};

// A packer that writes to a stream in memory. If the caller provides the stream, bytes go there without buffering.
template <typename Base>
class InMemory : public Base, public BufferPacker {
public:
    InMemory() : InMemory(std::make_shared<MemoryStream>(), StreamOutput::Buffering::Block) {}
    explicit InMemory(std::shared_ptr<MemoryStream> outs) : InMemory(outs, StreamOutput::Buffering::None) {}

    size_t getBufferSize() override { return drained().Length(); }
    Bytes toByteArray() override { return drained().Content(); }
    // Does the same as toByteArray() followed by clear(), but without the copy.
    Bytes takeBytes() {
        this->reset();
        return drained().TakeContent();
    }
    void clear() override {
        this->reset();
        drained().SetLength(0);
    }

protected:
    InMemory(std::shared_ptr<MemoryStream> outs, std::shared_ptr<StreamOutput> output)
        : Base(std::move(output)), outs(std::move(outs)) {}

private:
    InMemory(std::shared_ptr<MemoryStream> outs, StreamOutput::Buffering buffering)
        : InMemory(outs, std::make_shared<StreamOutput>(*outs, buffering)) {}

    MemoryStream &drained() {
        static_cast<StreamOutput &>(*this->outp).drain();
        return *outs;
    }

    std::shared_ptr<MemoryStream> outs;
};

using MessagePackBufferPacker = InMemory<MessagePackPacker>;

}
