/*
 * Reads a film from JSON, which is unpacked first if it begins with the mark of gzip. The frame
 * rate and the frames are checked before the first picture is decoded as a test and the sound is
 * taken from its Base64 text.
 */
#include "Hostside/Animation/Film.h"

#include "Foundation/Conversion.h"
#include "Foundation/Json.h"
#include "Hostside/Drawing/Picture.h"

namespace Hostside {

static constexpr size_t largestSize = 64 << 20;

Film Film::Read(ByteView file) {
    const bool isPacked = file.Text().starts_with("\x1F\x8B");
    const Bytes unpacked = isPacked ? GZipDecompress(file, largestSize) : Bytes();
    const Value content = Json::Parse(isPacked ? ByteView(unpacked).Text() : file.Text());
    const Dictionary entries = content.IsDictionary() ? content.AsDictionary() : Dictionary();
    Film film;
    // Without this entry the rate stays 24; one that can't be converted becomes 0 and is refused
    // below.
    if (const Value *rate = entries.Find("frameRate"))
        film.frameRate = TryConvert<float>(*rate).value_or(0);
    // Written as a negation so that NaN is refused too.
    if (!(film.frameRate > 0 && film.frameRate <= FastestRate))
        throw FormatError("A film needs a frame rate above 0, and of 60 at most");
    if (const Value *frames = entries.Find("frames"); frames && frames->IsList()) {
        for (const Value &frame : frames->AsList())
            film.frames.push_back(TryConvert<std::string>(frame).value_or(""));
    }
    if (film.frames.empty())
        throw FormatError("A film needs frames");
    Picture::Decode(film.frames.front());
    if (const Value *sound = entries.Find("sound")) {
        const Bytes bytes = FromBase64(TryConvert<std::string>(*sound).value_or(""));
        film.sound = std::make_shared<Recording>(std::string(ByteView(bytes).Text()));
    }
    return film;
}

}
