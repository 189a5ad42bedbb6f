/*
 * Answers what the game asks of the system, mostly through SDL and OpenSSL. The identifier is made
 * once by NewGuid and then read from the preferences' save file; the clipboard falls back on a
 * text kept in this program.
 */
#include "engine/device.h"

#include <openssl/rand.h>
#include <openssl/sha.h>
#include <SDL.h>

#include "engine/storage/preferences.h"

namespace {
std::string ownClipboard; // where the system has none
} // namespace

std::string Device::Identifier() {
    auto& file = Preferences::GetSaveFile();
    if (auto kept = file.Read("device", "identifier")) return std::get<std::string>(*kept);
    auto identifier = NewGuid();
    file.Write("device", "identifier", identifier);
    return identifier;
}

std::string Device::Language() {
    std::unique_ptr<SDL_Locale, decltype(&SDL_free)> locales(SDL_GetPreferredLocales(), SDL_free);
    // The list is ordered by preference and ends with an entry that has no language, so an empty
    // list gives "en" as well.
    return locales && locales->language ? locales->language : "en";
}

std::string Device::Version() { return GAME_VERSION; }

void Device::CopyToClipboard(const std::string& text) {
    if (SDL_SetClipboardText(text.c_str()) != 0) ownClipboard = text;
}

std::string Device::ClipboardText() {
    std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
    // SDL answers with an empty text when it fails, so empty and failed both lead to the program's
    // own copy.
    return text && *text ? text.get() : ownClipboard;
}

bool Device::OpenLink(const std::string& address) {
    constexpr std::string_view start = "https://";
    constexpr std::string_view marks = "-._~:/?#[]@!$&'()*+,;=%";
    bool sound = address.starts_with(start) && address.size() > start.size() &&
                 std::all_of(address.begin(), address.end(), [&](unsigned char letter) {
                     // The letter is unsigned because isalnum must not get a negative value. The
                     // limit of 128 keeps out letters that a locale might add.
                     return letter < 128 && (std::isalnum(letter) || marks.find(char(letter)) != marks.npos);
                 });
    return sound && SDL_OpenURL(address.c_str()) == 0;
}

void Device::ShowMessage(const std::string& text) {
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, "Gelmark", text.c_str(), nullptr);
}

std::string NewGuid() {
    std::array<uint8_t, 16> bytes;
    if (RAND_bytes(bytes.data(), int(bytes.size())) != 1)
        throw std::runtime_error("the system gives no random numbers");
    bytes[6] = (bytes[6] & 0x0f) | 0x40; // "made from random numbers"
    // The two top bits become 10, so the digit after the third hyphen is 8, 9, a or b: 0xff turns
    // into 0xbf.
    bytes[8] = (bytes[8] & 0x3f) | 0x80;
    std::string text;
    for (size_t i = 0; i < bytes.size(); i++) {
        if (i == 4 || i == 6 || i == 8 || i == 10) text += '-';
        for (int digit : {bytes[i] >> 4, bytes[i] & 15}) text += "0123456789abcdef"[digit];
    }
    return text;
}

std::array<uint8_t, 32> Sha256(std::string_view text) {
    std::array<uint8_t, 32> digest;
    SHA256(reinterpret_cast<const uint8_t*>(text.data()), text.size(), digest.data());
    return digest;
}
