// Services of the operating system: clipboard, links, device identity, digests.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

namespace Device {

std::string Identifier(); // stays the same as long as the data folder does
std::string Language();   // of the system, in two letters: "en", "es"
std::string Version();    // of this game

void CopyToClipboard(const std::string& text);
std::string ClipboardText();

void ShowMessage(const std::string& text); // in a window of the system's, where the game has none; waits for the answer

// Shows a page in the system's browser. Answers false for anything but an https address.
bool OpenLink(const std::string& address);

} // namespace Device

std::string NewGuid(); // in lower case with hyphens
std::array<uint8_t, 32> Sha256(std::string_view text);
