/*
 * Fills a row of four colour counters from a list of energies. Setup stores the class name before
 * it calls UpdateView, which needs that name to find the background of each energy; later changes
 * go straight to UpdateView.
 */
#include "battle/view/energy_count_view.h"

#include "app/percent_text.h"
#include "battle/energy/energy_manager.h"
#include "engine/numbers.h"
#include "engine/text/localized_label.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(EnergyCountView, Component, redCountLabel, greenCountLabel, blueCountLabel, whiteCountLabel, redImg,
                greenImg, blueImg, whiteImg, shares, normalColor, addedColor)

void EnergyCountView::Setup(const std::vector<EnergyType>& energies, const std::string& nameOfClass) {
    className = nameOfClass;
    UpdateView(energies, EnergyType::None);
}

void EnergyCountView::UpdateView(const std::vector<EnergyType>& energies, EnergyType extraEnergy) {
    struct Entry {
        EnergyType type;
        Label& label;
        Image& image;
    };
    // Steps through shares in the order of the entries below, white last. If shares has any labels
    // it needs four, as at() throws beyond its end.
    size_t place = 0;
    for (auto& [type, label, image] : {Entry{EnergyType::RedEnergy, *redCountLabel, *redImg},
                                       Entry{EnergyType::GreenEnergy, *greenCountLabel, *greenImg},
                                       Entry{EnergyType::BlueEnergy, *blueCountLabel, *blueImg},
                                       Entry{EnergyType::WhiteEnergy, *whiteCountLabel, *whiteImg}}) {
        bool isExtra = type == extraEnergy;
        auto count = std::count(energies.begin(), energies.end(), type) + isExtra;
        // With shares, a red, green or blue count of 0 stays visible; white still goes.
        bool isMissed = !shares.empty() && type != EnergyType::WhiteEnergy;
        label.GetObject().Parent()->Parent()->SetActive(count > 0 || isMissed);
        // One red among four energies gives 1 / 4 * 100 = 25. An empty deck gives 0 and avoids the
        // division by zero.
        if (!shares.empty())
            LocalizedLabel::Show(
                *shares.at(place++),
                LocalizedPercent(energies.empty() ? 0 : float(count) / float(energies.size()) * 100, 0));
        label.text = NumberText(int(count));
        label.color = isExtra ? addedColor : normalColor;
        image.sprite = EnergyManager::Instance().GetEnergy(type, className)->Background;
    }
}
