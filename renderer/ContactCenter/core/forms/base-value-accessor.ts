import { DestroyRef, Directive, inject, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { ControlValueAccessor } from '@angular/forms';
import { BehaviorSubject, distinctUntilChanged, filter, map, skip } from 'rxjs';

type Entry<T> = { value: T | null; isExternal: boolean };

/** Base class of form controls. Reports the user's changes, but not the values that the form sets. */
@Directive()
export abstract class BaseValueAccessor<T> implements ControlValueAccessor, OnInit {
  protected readonly destroyRef = inject(DestroyRef);
  private readonly __value$ = new BehaviorSubject<Entry<T>>({ value: null, isExternal: false });
  protected readonly _value$ = this.__value$.pipe(map(({ value }) => value));

  protected onChange: (value: T | null) => void = () => {};
  protected onTouched: (value: T | null) => void = () => {};

  /** A subclass that overrides this must call `super.ngOnInit()`. Otherwise, no change is reported. */
  ngOnInit(): void {
    const toJson = ({ value }: Entry<T>) => JSON.stringify(value);
    const changes$ = this.__value$.pipe(skip(1), distinctUntilChanged(Object.is, toJson));
    const userChanges$ = changes$.pipe(filter(({ isExternal: isSetByForm }) => !isSetByForm));
    userChanges$.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(({ value }) => {
      this.onChange(value);
      this.onTouched(value);
    });
  }

  writeValue(value: T | null): void {
    this._setValue(value, true);
  }

  registerOnChange(onChange: (value: T | null) => void): void {
    this.onChange = onChange;
  }

  registerOnTouched(onTouched: (value: T | null) => void): void {
    this.onTouched = onTouched;
  }

  protected _setValue(value: T | null, isExternal = false): void {
    this.__value$.next({ value, isExternal });
  }
}
