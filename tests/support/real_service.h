// A local service that passes for a real one, so that the game shows what it offers only then:
//
//     Platform::Get().cloudSave = std::make_unique<PassesForReal<LocalCloudSave>>();
#pragma once

template <class Local> class PassesForReal : public Local {
public:
    bool IsLocal() const override { return false; }
};
