#pragma once

#include "Foundation/Streams.h"
#include "GameServices/xform/JXformHeader.h"

namespace gs::xform {

class JXformPacker;
class JXformUnpacker;

// A transform from one MessagePack document to another; the roots of both are maps with sorted keys. It is applied in
// one pass, without building a tree.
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
    // The transform doesn't fit the document that it is applied to.
    class TransformException : public JXformException {
        using JXformException::JXformException;
    };
    // The documents differ in a way that no transform can express.
    class CalculateException : public JXformException {
        using JXformException::JXformException;
    };

    struct Options {
        // Always writes the changes to a container, even if the whole new container would be shorter.
        bool unoptimized;
        bool recordOriginalValues;
        bool computeXformFP;
        bool computeBaseFP;
        bool computeOutputFP;
    };

    // Calculates the transform from a to b. Streams must be able to seek.
    JXform(ByteView a, ByteView b, Options options = {});
    JXform(Stream &a, Stream &b, Options options = {});
    // Loads a transform. A stream is read to its end and closed.
    explicit JXform(ByteView bytes) { load(bytes); }
    explicit JXform(Stream &stream);

    bool isError() const { return !errorMessage.empty(); }
    const std::string &ErrorMessage() const { return errorMessage; }
    // The transform between equal documents has no bytes at all.
    bool isEmpty() const { return data.empty(); }
    bool nonEmpty() const { return !isEmpty(); }
    // Returns nullopt for an empty transform, and after a failure.
    std::optional<Bytes> toByteArray() const;
    const JXformHeader &getHeader() const { return header; }
    // Returns the transform's changes in the shape of JSON; with the header if `detailed`.
    std::string getString(bool pretty = false, bool detailed = false) const;

    // After a failure, even an earlier one, transform() returns nullopt or false.
    std::optional<Bytes> transform(ByteView srcData);
    bool transform(Stream &iS, Stream &oS);
    // Applies the transform in xS to the base in iS, and reads nothing beyond either. Writes while it reads. Doesn't
    // seek, flush or close the streams. Returns the error, or nullopt. Thread-safe.
    static std::optional<std::string> transform(Stream &iS, Stream &xS, Stream &oS);

    static void putLong(int64_t val, std::span<uint8_t> array, size_t index);
    // Reads the next entry's key. Returns nullopt if no entry remains.
    static std::optional<std::string> readKey(JXformUnpacker &u, int32_t remaining);
    // A missing key comes after all others.
    static int compareKeys(const std::optional<std::string> &aKey, const std::optional<std::string> &bKey);
    static bool arrayEquals(ByteView a, ByteView b) { return std::ranges::equal(a, b); }

private:
    void load(ByteView bytes);
    void calculate(JXformUnpacker &&a, JXformUnpacker &&b, Options options);
    // Runs the function. If it throws, keeps the error's text and returns false.
    bool attempt(const std::function<void()> &work);
    bool attemptTransform(const std::function<void()> &work);

    Bytes data;
    JXformHeader header;
    std::string errorMessage;
};

}
