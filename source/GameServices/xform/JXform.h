#pragma once

#include "Foundation/Streams.h"
#include "GameServices/xform/JXformHeader.h"

namespace gs::xform {

class JXformPacker;
class JXformUnpacker;

// A transform between two MessagePack documents, whose roots are maps with sorted keys. It is calculated from both, or
// loaded; it is applied in one pass over base and transform, without building a tree.
//
//     const Bytes patch = *JXform(before, after).toByteArray();
//     const std::optional<Bytes> again = JXform(patch).transform(before);
//
// Nothing here throws: what goes wrong is kept as a text.
class JXform {
public:
    class JXformException : public Error {
        using Error::Error;
    };
    // The transform does not fit the base.
    class TransformException : public JXformException {
        using JXformException::JXformException;
    };
    // No transform can say how the documents differ.
    class CalculateException : public JXformException {
        using JXformException::JXformException;
    };

    struct Options {
        // Never a whole new container in place of the changes to it, even where that is shorter.
        bool unoptimized;
        bool recordOriginalValues;
        bool computeXformFP;
        bool computeBaseFP;
        bool computeOutputFP;
    };

    // Calculates the way from a to b. Streams must be able to seek.
    JXform(ByteView a, ByteView b, Options options = {});
    JXform(Stream &a, Stream &b, Options options = {});
    // Loads one; the stream is closed.
    explicit JXform(ByteView bytes) { load(bytes); }
    explicit JXform(Stream &stream);

    bool isError() const { return !errorMessage.empty(); }
    const std::string &ErrorMessage() const { return errorMessage; }
    // That of equal documents has no bytes at all.
    bool isEmpty() const { return data.empty(); }
    bool nonEmpty() const { return !isEmpty(); }
    // None for an empty one, and after a failure.
    std::optional<Bytes> toByteArray() const;
    const JXformHeader &getHeader() const { return header; }
    // What it does, in the shape of JSON; with the header when it is detailed.
    std::string getString(bool pretty = false, bool detailed = false) const;

    // None and false after a failure, also an earlier one.
    std::optional<Bytes> transform(ByteView srcData);
    bool transform(Stream &iS, Stream &oS);
    // Applies the transform in xS to the base in iS. Reads both strictly onwards and no further than they go, writes as
    // it goes, and neither flushes nor closes. Gives none, or what went wrong. Any number of threads may be in here.
    static std::optional<std::string> transform(Stream &iS, Stream &xS, Stream &oS);

    static void putLong(int64_t val, std::span<uint8_t> array, size_t index);
    // None when no entry remains.
    static std::optional<std::string> readKey(JXformUnpacker &u, int32_t remaining);
    // None comes after all keys.
    static int compareKeys(const std::optional<std::string> &aKey, const std::optional<std::string> &bKey);
    static bool arrayEquals(ByteView a, ByteView b) { return std::ranges::equal(a, b); }

private:
    void load(ByteView bytes);
    void calculate(JXformUnpacker &&a, JXformUnpacker &&b, Options options);
    // Whether the work was done without a failure.
    bool attempt(const std::function<void()> &work);
    bool attemptTransform(const std::function<void()> &work);

    Bytes data;
    JXformHeader header;
    std::string errorMessage;
};

}
