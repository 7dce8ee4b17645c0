#include "GameServices/xform/JXform.h"

#include "Foundation/Culture.h"
#include "Foundation/Types.h"
#include "GameServices/xform/JXformApplication.h"
#include "GameServices/xform/JXformCalculation.h"
#include "GameServices/xform/JXformText.h"

namespace gs::xform {

static void ApplyToStream(JXformUnpacker &&base, JXformUnpacker &&xform, Stream &oS) {
    const auto output = std::make_shared<msgpack::StreamOutput>(oS, msgpack::StreamOutput::Buffering::Block);
    JXformPacker packer(output);
    ApplyTransform(base, xform, packer);
    output->drain();
}

JXform::JXform(ByteView a, ByteView b, Options options) {
    calculate(JXformUnpacker(a, options.computeBaseFP), JXformUnpacker(b, options.computeOutputFP), options);
}

JXform::JXform(Stream &a, Stream &b, Options options) {
    calculate(JXformUnpacker(a, options.computeBaseFP), JXformUnpacker(b, options.computeOutputFP), options);
}

JXform::JXform(Stream &stream) {
    attempt([&] {
        const Bytes bytes = stream.ReadToEnd();
        stream.Close();
        load(bytes);
    });
}

void JXform::load(ByteView bytes) {
    data = bytes.Copy();
    if (nonEmpty())
        attempt([&] { header = JXformHeader(data); });
}

void JXform::calculate(JXformUnpacker &&a, JXformUnpacker &&b, Options options) {
    attempt([&] { load(CalculateTransform(a, b, options)); });
}

std::optional<Bytes> JXform::toByteArray() const { return isError() || isEmpty() ? std::nullopt : std::optional(data); }

std::string JXform::getString(bool pretty, bool detailed) const {
    try {
        return isEmpty() ? "{}" : TransformText(data, pretty, detailed);
    } catch (const std::exception &error) {
        return error.what();
    }
}

std::optional<Bytes> JXform::transform(ByteView srcData) {
    MemoryStream output;
    const bool isDone = attemptTransform([&] {
        if (isEmpty())
            output.Write(srcData);
        else
            ApplyToStream(JXformUnpacker(srcData), JXformUnpacker(data), output);
    });
    return isDone ? std::optional(output.TakeContent()) : std::nullopt;
}

bool JXform::transform(Stream &iS, Stream &oS) {
    return attemptTransform([&] {
        if (isEmpty())
            iS.CopyTo(oS);
        else
            ApplyToStream(JXformUnpacker(iS), JXformUnpacker(data), oS);
    });
}

std::optional<std::string> JXform::transform(Stream &iS, Stream &xS, Stream &oS) {
    try {
        ApplyToStream(JXformUnpacker(iS), JXformUnpacker(xS), oS);
        return std::nullopt;
    } catch (...) {
        return Describe(std::current_exception());
    }
}

void JXform::putLong(int64_t val, std::span<uint8_t> array, size_t index) {
    if (index > array.size() || array.size() - index < sizeof val)
        throw OutOfRangeError("The number does not fit into the array");
    val = msgpack::Swapped(val);
    std::memcpy(&array[index], &val, sizeof val);
}

std::optional<std::string> JXform::readKey(JXformUnpacker &u, int32_t remaining) {
    return remaining < 1 ? std::nullopt : std::optional(u.readString());
}

int JXform::compareKeys(const std::optional<std::string> &aKey, const std::optional<std::string> &bKey) {
    return !aKey ? 1 : !bKey ? -1 : CompareCulture(*aKey, *bKey);
}

bool JXform::attempt(const std::function<void()> &work) {
    try {
        work();
        return true;
    } catch (const std::exception &error) {
        // Uses the type's name in place of an empty message, which would pass for success.
        errorMessage = *error.what() ? error.what() : Type::OfObject(error).FullName();
        return false;
    }
}

bool JXform::attemptTransform(const std::function<void()> &work) {
    if (!isError())
        return attempt(work);
    errorMessage = "Invalid transform attempt: " + errorMessage;
    return false;
}

}
