#include "plugin/ParameterBaseCustom.h"

void ParameterBaseCustom::Randomize(double amount) {
    if (GetRecord().randomisable)
        ParameterMainBase::Randomize(amount);
}

void ParameterBaseCustom::OnChanged() {
    if (onChange)
        onChange();
}
