/*
 * Draws portraits as SVG text on request and stores none. PortraitOf turns the account's bytes
 * into a number and picks the colours and the haircut by it, so an account keeps its looks from
 * one request to the next. AddressOf builds the path that the constructor's route serves, so the
 * two must change together.
 */
#include "StandIns/Backend/Social/Pictures.h"

#include "Foundation/Format.h"
#include "Foundation/Uri.h"

namespace StandIns {

namespace {

// The picks depend on the length and order of these lists, so adding or moving an entry gives
// existing accounts new looks.
constexpr std::string_view BACKDROPS[] = {"#BFE6F5", "#FFE2A8", "#CDEBC0", "#F9CFE0", "#DCD2F7", "#FFD3B8", "#B9EDE2"};
constexpr std::string_view SKINS[] = {"#FCDCC2", "#F2C29B", "#DDA273", "#B97A4E", "#8F5B3A"};
constexpr std::string_view HAIRS[] = {"#4A2C2A", "#8A4B24", "#D9772F", "#EDC25E", "#2E2838", "#D8D4D0"};
constexpr std::string_view SHIRTS[] = {"#E8566C", "#3F9BD8", "#56B45D", "#F2A531", "#8E66CF"};

// The outlines of the hair behind the head and in front of it.
struct Haircut {
    std::string_view back;
    std::string_view front;
};
constexpr Haircut HAIRCUTS[] = {
    {"M34 56a30 32 0 0 1 60 0z", "M34 56C30 16 98 16 94 56C88 48 86 42 84 38C70 46 52 44 44 40C42 46 38 52 34 56z"},
    {"M27 100V58a37 38 0 0 1 74 0v42z", "M33 60C28 18 100 18 95 60C82 54 70 46 64 36C58 46 46 54 33 60z"},
    {"M64 4a14 14 0 1 0 .1 0z", "M34 58C28 18 100 18 94 58C88 44 76 40 64 40S40 44 34 58z"},
    {"M30 72a16 16 0 0 1-4-26a18 18 0 0 1 18-24a24 24 0 0 1 40 0a18 18 0 0 1 18 24a16 16 0 0 1-4 26z",
     "M34 52C34 20 94 20 94 52a12 12 0 0 1-15-10a11 11 0 0 1-15 0a11 11 0 0 1-15 0a12 12 0 0 1-15 10z"},
};

// SVG paints in the order of the text: the back hair lies under shoulders and face, the front hair
// over the face.
constexpr std::string_view PORTRAIT = R"(<svg xmlns="http://www.w3.org/2000/svg" width="128" height="128">
<circle cx="64" cy="64" r="64" fill="{0}"/><path d="{4}" fill="{2}"/>
<path d="M24 114c4-37 76-37 80 0a64 64 0 0 1-80 0z" fill="{3}"/><rect x="54" y="82" width="20" height="24" rx="10" fill="{1}"/>
<ellipse cx="64" cy="60" rx="29" ry="32" fill="{1}"/><path d="{5}" fill="{2}"/>
<g fill="#F0787A" opacity=".4"><circle cx="46" cy="72" r="5"/><circle cx="82" cy="72" r="5"/></g>
<g fill="#3A2220"><ellipse cx="53" cy="62" rx="3" ry="4"/><ellipse cx="75" cy="62" rx="3" ry="4"/></g>
<path d="M55 75q9 9 18 0" fill="none" stroke="#3A2220" stroke-width="3" stroke-linecap="round"/></svg>)";

std::string PortraitOf(std::string_view account) {
    // Multiplying after each letter makes their order count. The unsigned arithmetic wraps around,
    // which is well defined.
    uint32_t looks = 0;
    for (const char letter : account)
        looks = (looks + uint8_t(letter)) * 2654435761u;
    // Each call moves looks on, so the picks differ from one another. The upper half is used
    // because the low bits of such a sequence repeat after few steps.
    const auto pick = [&looks](const auto &choices) {
        looks = looks * 1664525u + 1013904223u;
        return choices[(looks >> 16) % std::size(choices)];
    };
    // Declarations run from left to right. As arguments of Format, the calls to pick would have no
    // fixed order, and the looks could depend on the compiler.
    const std::string_view backdrop = pick(BACKDROPS), skin = pick(SKINS), hair = pick(HAIRS), shirt = pick(SHIRTS);
    const Haircut haircut = pick(HAIRCUTS);
    return Format(PORTRAIT, backdrop, skin, hair, shirt, haircut.back, haircut.front);
}

}

Pictures::Pictures(Frame &frame) : Service(frame) {
    frame.OnPath("GET", "/pictures/{account}", [](const Request &request) {
        return Answer::OfBytes(PortraitOf(request.arguments.at("account")), "image/svg+xml");
    });
}

std::string Pictures::AddressOf(std::string_view server, std::string_view account) {
    // Escaped, so that a '/' in the account can't split the path.
    return Format("{0}/pictures/{1}", server, Uri::EscapeDataString(account));
}

BACKEND_SERVICE(Pictures)

}
