#pragma once

class RecordLists;

void addAlertsFeature(RecordLists &lists);
