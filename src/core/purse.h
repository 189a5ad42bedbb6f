// What things cost, and who pays: the hero of the run with the gold in hand, or the account in the city.
//
//     auto purse = Purse::OfAccount();
//     if (purse.Pay(upgrade.price)) ...; // nothing is taken when it isn't enough
//
// The caller saves, together with what was bought.
#pragma once

#include "core/resource_definition.h"

class PlayerStateData;

struct Price {
    float gold = 0;
    std::vector<ResourceRequirement> resources;

    REFLECTED(Price)
};

class Purse {
public:
    // These throw where there is nobody to pay or to be paid.
    static Purse OfRun();
    static Purse OfAccount();
    static Purse Of(PlayerStateData& hero); // of one whose run waits

    float Gold() const { return *gold; }
    float Amount(const ResourceDefinition& resource) const;

    bool CanPay(const Price& price) const;
    bool Pay(const Price& price);
    void Earn(const Price& price);

private:
    Purse(float* gold, ResourcesData* resources) : gold(gold), resources(resources) {}

    float* gold;
    ResourcesData* resources;
};
